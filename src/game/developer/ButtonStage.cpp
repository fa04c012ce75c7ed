#include "game/developer/ButtonStage.h"

#include <algorithm>

#include "host/App.h"
#include "toolkit/display/Rect.h"
#include "toolkit/gameui/gameui.h"
#include "toolkit/ui/Node.h"

ButtonStage::ButtonStage(std::string name, Point origin)
    : agent_(RtAgent::root(), name), stage_(the<Stages>().newStage2D(std::move(name))), list_(stage_->add()) {
    list_->setPosition(origin.x, origin.y);
}

void ButtonStage::remove() {
    agent_.remove();
    the<Stages>().removeStage(*stage_);
}

std::shared_ptr<Text> ButtonStage::add(Point place, const Look& look, const std::string& label,
                                       std::function<void()> tapped) {
    NodePtr cell = list_->add();
    cell->setPosition(place.x, place.y);
    cell->add<Rect>(look.size)->color = {look.grey, look.grey, look.grey};
    auto text = cell->add<Text>(gameui::cacheTTF({}, look.font), label);
    text->setScale(std::min(1.0, (look.size.w - 8) / std::max(1.0, text->getSize().w)));
    ui::TouchNodePtr touch = ui::getOrRegisterNode(agent_, *cell);
    touch->withShape(ui::Rect::newWithSize(look.size.w, look.size.h)).catchTap();
    area_ = {std::min(area_.l, place.x - look.size.w / 2), std::min(area_.t, place.y - look.size.h / 2),
             std::max(area_.r, place.x + look.size.w / 2), std::max(area_.b, place.y + look.size.h / 2)};
    ui::getOrRegisterNode(agent_, *list_)->withShape(ui::Rect(area_)).catchTap();
    if (tapped)
        touch->evTapped.always([tapped = std::move(tapped)](DisplayNode&, const ui::Tap&) { tapped(); });
    return text;
}
