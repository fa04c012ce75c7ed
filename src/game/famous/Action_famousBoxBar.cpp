#include "game/famous/Action_famousBoxBar.h"

#include "host/App.h"
#include "host/Texture.h"

void Action_famousBoxBar::setScore(double part) {
    constexpr double radius = 35;
    for (size_t i = 0; i < wheels_.size(); ++i) {
        auto& wheel = wheels_[i];
        if (!wheel) {
            wheel = symbols["cont_treasureBar_bar_" + std::to_string(i + 1)].getNode()->add<WheelProgress>(
                the<Textures>().get("res://ani/asset/main/img/bar_famous_treasure_bar.png"));
            wheel->setScale(radius);
        }
        wheel->setValue(part);
    }
}
