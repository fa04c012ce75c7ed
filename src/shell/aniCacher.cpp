#include "shell/aniCacher.h"

#include <map>

#include "host/App.h"

namespace {
struct Cached {
    std::map<std::string, Animation> animations;
};
} // namespace

namespace aniCacher {

const Animation& getAni(const std::string& sheet, int frameRate, Grouping grouping) {
    auto& animations = theOrNew<Cached>().animations;
    const std::string key = sheet + "_" + std::to_string(frameRate);
    auto found = animations.find(key);
    if (found == animations.end())
        found = animations.emplace(key, Animation::newWithPlist(sheet, frameRate, grouping)).first;
    return found->second;
}

const Animation& getAniWithDirection(const std::string& sheet, int frameRate) {
    auto& animations = theOrNew<Cached>().animations;
    auto found = animations.find(sheet);
    if (found == animations.end()) {
        Animation animation = Animation::newWithPlist(sheet, frameRate)
                                  .WithDirections({{0, 1, "down"},
                                                   {-1, 1, "leftdown"},
                                                   {-1, 0, "left"},
                                                   {-1, -1, "leftup"},
                                                   {0, -1, "up"},
                                                   {1, 1, "leftdown", true},
                                                   {1, 0, "left", true},
                                                   {1, -1, "leftup", true}});
        found = animations.emplace(sheet, std::move(animation)).first;
    }
    return found->second;
}

void clear() {
    theOrNew<Cached>().animations.clear();
}

} // namespace aniCacher
