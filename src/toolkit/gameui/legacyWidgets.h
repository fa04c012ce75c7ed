#pragma once

#include <optional>

#include "toolkit/gameui/Button.h"
#include "toolkit/gameui/ButtonSwitch.h"
#include "toolkit/gameui/SwitchGroup.h"

// What layouts of the older editor have beside today's widgets.
namespace gameui {

// Buttons that publish their taps under a name of their own; those that share one share its event.
class Button3State : public Button {
public:
    using Button::Button;
    void toNode(const Selectors& selectors, RtAgent& agent) override;
};

class LegacySwitch : public ButtonSwitch {
public:
    using ButtonSwitch::ButtonSwitch;
    void toNode(const Selectors& selectors, RtAgent& agent) override;
};

// A row of the switches in it. It publishes "NAME_ItemSelected", "NAME_ClearSelected" and "NAME_AllCleared".
class Group : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;

    SwitchGroup& switches() { return *switches_; }

private:
    std::optional<SwitchGroup> switches_;
    Listeners listeners_;
};

// Grows from half its size when it pops up, and hides when it has gone down.
class PopupLayer : public UIBase {
public:
    using UIBase::UIBase;
    void popup(double time);
    void popdown(double time);

private:
    Timer pop_; // one way ends the other
};

// Takes every touch on the screen.
class ScreenMask : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;

private:
    const std::shared_ptr<ControlEvent> evTapped_ = std::make_shared<ControlEvent>();
    Listeners listeners_;
};

} // namespace gameui
