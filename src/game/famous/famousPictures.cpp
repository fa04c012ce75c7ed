#include "game/famous/famousPictures.h"

#include "host/App.h"
#include "host/Texture.h"
#include "shell/aniCacher.h"

namespace famousPictures {

std::shared_ptr<WheelProgress> newTimeWheel(UIBase& place) {
    constexpr double radius = 20;
    auto wheel = place.getNode()->add<WheelProgress>(
        the<Textures>().get("res://ani/asset/game/img/bar_famous_ready_time.png"), 0);
    wheel->setScale(radius);
    return wheel;
}

std::shared_ptr<::Sprite> newTarget(UIBase& place, std::string_view motion) {
    return newSpriteWith(
        *place.getNode(), place.getRtAgent(),
        aniCacher::getAni("res://ani/asset/game/ani/ani_famous_target.plist", 24, Grouping::byName), motion);
}

std::shared_ptr<::Sprite> newLifeBall(UIBase& place, std::string_view motion) {
    return newSpriteWith(
        *place.getNode(), place.getRtAgent(),
        aniCacher::getAni("res://ani/asset/general/ani/ani_famous_life.plist", 24, Grouping::byName), motion);
}

} // namespace famousPictures
