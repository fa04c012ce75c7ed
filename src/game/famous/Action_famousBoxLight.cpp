#include "game/famous/Action_famousBoxLight.h"

#include <fmt/format.h>

#include <utility>

#include "shell/publicFuncs.h"
#include "toolkit/effects/transition.h"

namespace {

struct Flight {
    Color colour;
    Point box; // from the light
};
constexpr Flight flights[] = {
    {{0.941, 0.655, 0}, {50, 140}}, {{0.149, 0.576, 1}, {0, 140}}, {{0.969, 0.22, 0}, {-50, 140}}};
constexpr Point low{0, -20}; // it takes a run-up
constexpr double legTime = 0.2;

} // namespace

Action_famousBoxLightFX::Action_famousBoxLightFX(UIBase& father, int number)
    : GameAction("act_box_lightFx", father), number_(number) {
    hide();
    symbols["spi_box_lightfx_1"].getNode()->color = flights[number - 1].colour;
}

void Action_famousBoxLightFX::move(Done done) {
    show();
    timeline().repeatAction("act_box_lightfx_move");
    auto place = [this](Point at) { setPosition(at.x, at.y); };
    const Point box = flights[number_ - 1].box;
    transition::change(rtAgent, legTime, Point{}, low, place, [this, place, box, done = std::move(done)] {
        transition::change(rtAgent, legTime, low, box, place, [this, done] {
            timeline().cancel();
            if (done) done();
        });
    });
}

void Action_famousBoxLightFX::diappear(Done done) {
    show();
    play("act_box_lightfx_disappear", std::move(done));
}

Action_famousBoxLight::Action_famousBoxLight(UIBase& father, int number)
    : GameAction("act_box_light", father), fxAction(own<Action_famousBoxLightFX>(father, number)) {
    hide();
    for (const char* place : {"cont_box_light", "cont_box_light_glow"})
        publicFuncs::createOneImgWithPlist(rtAgent, symbols[place],
                                           "res://ani/asset/main/act/act_main_01.plist",
                                           fmt::format("img_famous_box_light_{}.png", number));
    publicFuncs::setBlendMode(*symbols["cont_box_light_glow"].getNode());
}

void Action_famousBoxLight::appear(Done done) {
    if (std::exchange(isShown_, true)) return;
    show();
    play("act_box_light_appear", [this, done = std::move(done)] {
        stay();
        if (done) done();
    });
}

void Action_famousBoxLight::disappear(Done done) {
    if (std::exchange(isShown_, false)) play("act_box_light_disappear", std::move(done));
}

void Action_famousBoxLight::stay() {
    show();
    timeline().repeatAction("act_box_light_stay");
}
