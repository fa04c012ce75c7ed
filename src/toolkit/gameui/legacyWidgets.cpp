/*
 * Binds widgets from layouts to their events and runs the scale transitions of pop-up layers. In
 * toNode() the base class does its part first; then the state from data() is applied and events go
 * into the Selectors under a name, where other code can find them. PopupLayer keeps its running
 * transition in pop_, so a new one replaces the old.
 */
#include "toolkit/gameui/legacyWidgets.h"

#include "toolkit/effects/trailer.h"
#include "toolkit/ui/Node.h"

namespace gameui {
namespace {
constexpr double smallest = 0.5; // of a layer that pops up
}

void Button3State::toNode(const Selectors& selectors, RtAgent& agent) {
    Button::toNode(selectors, agent);
    setEnabled(data().control.enabled);
    const std::string& selector = data().control.selector;
    if (selector.empty()) return;
    // The first button with a selector registers its own event. A later one with the same selector
    // finds that event and passes its taps on to it, so a listener on the name hears both.
    if (auto shared = selectors.find(selector))
        evTapped->always([shared](const Touched& touched) { (*shared)(touched); });
    else
        selectors.add(selector, evTapped);
}

void LegacySwitch::toNode(const Selectors& selectors, RtAgent& agent) {
    ButtonSwitch::toNode(selectors, agent);
    setState(data().control.state);
    setEnabled(data().control.enabled);
}

void Group::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    SwitchGroup::Switches members;
    for (auto& child : getChilds())
        if (auto* member = dynamic_cast<Toggle*>(child.get())) members.emplace_back(child->name(), member);
    // The set has to exist before publish() is used below, since publish() listens to its events.
    switches_.emplace(std::move(members), SwitchGroup::Rule::oneOrNone);
    auto publish = [&](Event<const std::string&>& event, const char* ending) {
        auto told = std::make_shared<ControlEvent>();
        selectors.add(name() + ending, told);
        listeners_ += event.add([this, told](const std::string&) { (*told)({*this}); });
    };
    publish(switches_->evSelected, "_ItemSelected");
    publish(switches_->evClearSelected, "_ClearSelected");
    publish(switches_->evAllCleared, "_AllCleared");
}

void PopupLayer::popup(double time) {
    // Without this, a popdown() still under way would hide the layer at its end, although it has
    // just been shown again.
    pop_.cancel();
    show();
    pop_ = trailer::uiNodeScale(getRtAgent(), *this, time, smallest, smallest, 1, 1);
}

void PopupLayer::popdown(double time) {
    pop_.cancel();
    pop_ = trailer::uiNodeScale(getRtAgent(), *this, time, 1, 1, smallest, smallest,
                                transition::on(*this, [](UIBase& layer) { layer.hide(); }));
}

void ScreenMask::toNode(const Selectors& selectors, RtAgent& agent) {
    UIBase::toNode(selectors, agent);
    auto touch = touchNode();
    touch->withShape(ui::ScreenMask()).catchTap().catchDrag();
    listeners_ += touch->evTapped.add([this](DisplayNode&, const ui::Tap& tap) {
        (*evTapped_)({*this, &tap});
    });
    const std::string& selector = data().control.selector;
    selectors.add(selector.empty() ? name() + "_evTapped" : selector, evTapped_);
}

} // namespace gameui
