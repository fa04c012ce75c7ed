#pragma once

#include "toolkit/gameui/Symbols.h"

namespace gameui {

// A push button. It publishes its tap under its name and "_evTapped". Without a picture of its own for the
// pressed state it lights up. One whose layout does not enable touch is inert.
class Button : public UIBase {
public:
    using UIBase::UIBase;
    void toNode(const Selectors& selectors, RtAgent& agent) override;
    void remove() override;

    const std::shared_ptr<ControlEvent> evTapped = std::make_shared<ControlEvent>();
    Event<> evDisabledTouch; // a tap while disabled

    void setEnabled(bool enabled);
    bool enabled() const { return enabled_; }
    void setNormal();
    void setSelected();

    void setSelectedBrightness(double brightness = 2) { downBrightness_ = brightness; }
    void setDownScale(double scale) { downScale_ = scale; }
    void setDisabledColor(const Color& color) { disabledColor_ = color; }

    // Repeats while held: begins after `time` seconds, then every frame, or every `interval` seconds.
    // A tap follows all the same.
    void setHoldingOn(double time, double interval = 0);
    void setHoldingOff();
    Event<> evHoldBegin, evHoldEnd;
    Event<double, double> evHolding; // seconds since the hold began, step

private:
    struct Hold {
        double elapsed = 0, beganAt = 0, waited = 0;
        bool begun = false;
    };
    void showLook(const char* look, double scale = 1, double brightness = 1);
    void press();
    void release();
    void tick(double step);

    bool enabled_ = true;
    Maybe downScale_, downBrightness_, holdingTime_;
    std::optional<Color> disabledColor_;
    double holdingInterval_ = 0;
    Hold hold_;
    Timer ticker_;
    Listeners listeners_;
};

} // namespace gameui
