#pragma once

#include <functional>
#include <string>

#include "host/Own.h"
#include "toolkit/gameui/Action.h"
#include "toolkit/gameui/gameui.h"

// A layout animation with the sounds of its frames. It has a layout of its own, under a father widget, or
// moves the widgets of a layout that its owner has built. It ends with that layout's agent.
class GameAction : public Removable {
public:
    GameAction(const std::string& layoutKey, UIBase& father);
    GameAction(const std::string& layoutKey, const gameui::Symbols& symbols);
    void remove() override;

    gameui::Symbols symbols;
    gameui::Selectors selectors;

    void play(std::string_view clip, std::function<void()> done = {}) {
        action->playAction(clip, std::move(done));
    }
    gameui::Action& timeline() { return *action; }

    // Nothing without a layout of its own.
    void setPosition(UIBase::Maybe x, UIBase::Maybe y);
    void setScale(UIBase::Maybe sx, UIBase::Maybe sy = {});
    void show();
    void hide();
    Size getSize() const; // of "item_space"; 0 without one

    // All animations that live, for the developer tools.
    static void clearActions(); // stops them for good
    static void printActionList();

protected:
    RtAgent rtAgent;
    Own<UIBase> rootNode;
    Own<gameui::Action> action;

private:
    void start(const std::string& layoutKey);
    std::string index_; // in the list of living animations
};
