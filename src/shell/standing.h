#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "host/App.h"
#include "host/Own.h"

// What nobody holds, a module or a toast, stands here until it removes itself. An object built with
// `stand<T>(...)` calls `letGo(*this)` at the end of its `remove`; for one that somebody owns, that does
// nothing.
class Standing {
public:
    ~Standing() { std::exchange(objects_, {}); } // their parts still ask whether they stand here

    template <class T, class... Args>
    T& stand(Args&&... args) {
        Building building(*this); // an object may remove itself while it is still being built
        auto object = std::make_shared<T>(std::forward<Args>(args)...);
        T& result = *object;
        hold(std::move(object));
        return result;
    }
    void letGo(Removable& object);
    size_t count() const { return objects_.size(); }
    void removeAll(); // what stands now, as if each had left by itself

private:
    struct Building {
        explicit Building(Standing& s) : standing(s) { ++standing.building_; }
        ~Building() {
            if (--standing.building_ == 0) standing.gone_.clear();
        }
        Standing& standing;
    };
    void hold(std::shared_ptr<Removable> object);

    std::vector<std::shared_ptr<Removable>> objects_;
    std::vector<Removable*> gone_; // removed before they stood
    int building_ = 0;
};

template <class T, class... Args>
T& stand(Args&&... args) {
    return the<Standing>().stand<T>(std::forward<Args>(args)...);
}
inline void letGo(Removable& object) {
    if (auto* standing = App::current().find<Standing>())
        standing->letGo(object); // none while the program ends
}
