#include "shell/aniCacher.h"

#include <map>
#include <stdexcept>

#include "host/App.h"
#include "toolkit/core/text.h"

namespace {
struct Cached {
    std::map<std::string, Animation> animations;
};

Animation load(const std::string& sheet, int frameRate, Grouping grouping) {
    try {
        return Animation::newWithPlist(sheet, frameRate, grouping);
    } catch (const std::runtime_error& error) {
        warning(error.what());
        return Animation::placeholder(sheet);
    }
}
} // namespace

namespace aniCacher {

const Animation& getAni(const std::string& sheet, int frameRate, Grouping grouping) {
    auto& animations = theOrNew<Cached>().animations;
    const std::string key = sheet + "_" + std::to_string(frameRate);
    auto found = animations.find(key);
    if (found == animations.end()) found = animations.emplace(key, load(sheet, frameRate, grouping)).first;
    return found->second;
}

const Animation& getAniWithDirection(const std::string& sheet, int frameRate) {
    auto& animations = theOrNew<Cached>().animations;
    auto found = animations.find(sheet);
    if (found == animations.end()) {
        Animation animation = load(sheet, frameRate, Grouping::byName)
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
