#pragma once

#include <functional>

#include "toolkit/display/Stages.h"
#include "toolkit/gameui/gameui.h"

namespace gameui {

// A layout as a modal pop-up, for programs that have no dialogs of their own. It is hidden until `show`.
class Dialog : public Removable {
public:
    enum class Touches { taken, passed }; // those beside its controls
    Dialog(RtAgent& agent, std::string_view uri, UIBase* father = nullptr, Touches others = Touches::taken);
    void remove() override { ccb.reset(); }

    void show() { ccb->show(); }
    void hide() { ccb->hide(); }
    void close(); // tells, then removes it
    void setPosition(double x, double y) { ccb->setPosition(x, y); }
    Point getPosition() const { return ccb->getPosition(); }

    Symbols symbols;
    Selectors selectors;
    Own<UIBase> ccb;
    Event<Dialog&> evDialogClosed;
};

// The same over a screen that it darkens.
class DialogBase : public Removable {
public:
    DialogBase(RtAgent& agent, std::string_view uri);
    void remove() override;

    void show() { setVisible(true); }
    void leave() { setVisible(false); }
    // Slows down towards its end.
    Timer scaleIn(UIBase& target, double time, Point from, Point to, std::function<void()> done = {});

    Symbols symbols;
    Selectors selector;
    Own<UIBase> ccb;

private:
    void setVisible(bool visible);

    RtAgent agent_;
    Stage2DPtr stage_; // of the darkness
};

} // namespace gameui
