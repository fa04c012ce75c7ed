/*
 * Turns touches into a checked state, drawing changes and events. A touch down calls press, a tap
 * flips checked_ and tells the listeners, and a touch up calls release; while disabled, a tap only
 * fires evDisabledTouch. The drawing itself is left to the subclass.
 */
#include "toolkit/gameui/Toggle.h"

#include "toolkit/ui/Node.h"

namespace gameui {

Toggle::Toggle(UIBase& father, DescriptionPtr data, const Symbols& symbols) : UIBase(father, data, symbols) {
    touchable_ = true;
}

void Toggle::toNode(const Selectors& selectors, RtAgent& agent) {
    // The base goes first: it makes the touch node and the presentations used below.
    UIBase::toNode(selectors, agent);
    if (!name().empty()) {
        selectors.add(name() + "_evOn", evOn);
        selectors.add(name() + "_evOff", evOff);
    }
    auto touch = touchNode();
    listeners_ += touch->evTouchDown.add([this](auto&&...) {
        if (!enabled_) return;
        press();
        if (downAlpha_) setAlpha(*downAlpha_);
    });
    listeners_ += touch->evTapped.add([this](DisplayNode&, const ui::Tap& record) {
        if (!enabled_) {
            evDisabledTouch();
            return;
        }
        checked_ = !checked_;
        tell(&record);
    });
    listeners_ += touch->evTouchUp.add([this](auto&&...) {
        if (!enabled_) return;
        release();
        if (downAlpha_) setAlpha(1);
    });
    for (const char* look : {"normalBack", "pressBack", "disableBack", "nodeNormal", "nodeDisable"})
        hidePss(look); // text and background stay
    showEnabled();
}

void Toggle::tell(const ui::Tap* tap) {
    (checked_ ? *evOn : *evOff)({*this, tap});
}

void Toggle::setState(bool checked) {
    if (checked == checked_) return;
    checked_ = checked;
    showState();
}

void Toggle::changeState(bool checked) {
    if (checked == checked_) return;
    checked_ = checked;
    // A listener may set the state again during this call; showState then draws the final
    // checked_.
    tell(nullptr);
    showState();
}

void Toggle::setEnabled(bool enabled) {
    enabled_ = enabled;
    showEnabled();
    // A touch up while disabled is ignored, so disabling during a press must undo the pressed
    // alpha here.
    if (downAlpha_) setAlpha(1);
}

void Toggle::showOne(std::initializer_list<const char*> looks, std::string_view look) {
    // Without a "pressBack", for instance, the normal back stays visible.
    if (!getPss(look)) return;
    for (const char* each : looks) hidePss(each);
    showPss(look);
}

} // namespace gameui
