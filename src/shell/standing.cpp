/*
 * Moves objects into the standing list and out again. One that leaves while it is still being
 * built is noted by its address, and `hold` then buries it instead of listing it.
 */
#include "shell/standing.h"

#include <algorithm>

void Standing::hold(std::shared_ptr<Removable> object) {
    if (std::erase(gone_, object.get()))
        bury(std::move(object));
    else
        objects_.push_back(std::move(object));
}

void Standing::letGo(Removable& object) {
    auto held = std::find_if(objects_.begin(), objects_.end(), [&](auto& o) { return o.get() == &object; });
    if (held != objects_.end()) {
        bury(std::move(*held));
        objects_.erase(held);
    } else if (building_) {
        gone_.push_back(&object);
    }
}

void Standing::removeAll() {
    // Goes through a copy, since a `remove` may take its object out of `objects_` through `letGo`.
    for (const auto& object : std::vector(objects_)) object->remove();
}
