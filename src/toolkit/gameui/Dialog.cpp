#include "toolkit/gameui/Dialog.h"

#include <utility>

#include "host/App.h"
#include "toolkit/display/Rect.h"
#include "toolkit/effects/trailer.h"
#include "toolkit/ui/Node.h"

namespace gameui {

Dialog::Dialog(RtAgent& agent, std::string_view uri, UIBase* father, Touches others)
    : ccb(newCCSNode(agent, father, uri, symbols, selectors)) {
    if (!father) ccb->move(0, the<Display>().content().h); // layouts count from the bottom left corner
    ccb->hide();
    if (others == Touches::taken) ccb->touchNode()->withShape(ui::ScreenMask()).catchDrag().catchTap();
}

void Dialog::close() {
    evDialogClosed(*this);
    remove();
}

DialogBase::DialogBase(RtAgent& agent, std::string_view uri)
    : agent_(agent, "dialog"), stage_(the<Stages>().newStage2D("dialog")) {
    auto shade = stage_->add<Rect>(the<Display>().content());
    shade->setAnchor(-0.5, -0.5);
    shade->color = {0, 0, 0, 0.5};
    ui::getOrRegisterNode(agent_, *shade)->withShape(ui::ScreenMask()).catchTap();
    ccb = newCCSNode(agent_, nullptr, uri, symbols, selector);
    ccb->move(0, the<Display>().content().h);
    leave();
}

void DialogBase::remove() {
    ccb.reset();
    agent_.remove();
    if (stage_) the<Stages>().removeStage(*std::exchange(stage_, {}));
}

void DialogBase::setVisible(bool visible) {
    ccb->setVisible(visible);
    stage_->setVisible(visible);
}

Timer DialogBase::scaleIn(UIBase& target, double time, Point from, Point to, std::function<void()> done) {
    return trailer::uiNodeScale(agent_, target, time, from.x, from.y, to.x, to.y, std::move(done),
                                transition::interManager([](double x) { return 2 * x - x * x; }));
}

} // namespace gameui
