#pragma once

#include <functional>
#include <memory>
#include <set>

#include "game/table/Logic_gameBall.h"

// A ball falls into a pocket: a slow one sinks, a faster one circles on the rim, a hard one rattles.
class Logic_gameInBag : public Removable {
public:
    explicit Logic_gameInBag(RtAgent& owner) : agent_(owner, "pockets") {}
    void remove() override { agent_.remove(); }

    // Where the points of a pot take off, on the cloth before the pocket; in the layout.
    static Point flyGoalPos(int pocket);

    // A copy of the ball falls, from its place. `rotation` tells how it lies now; speed in table pixels a
    // second.
    using Rotation = std::function<pool::Quaternion()>;
    void inBagAnimation(BallLayer& layer, const Logic_gameBall& ball, int pocket, double speed,
                        Rotation rotation);

private:
    struct Drop;
    using DropPtr = std::shared_ptr<Drop>;
    void run(DropPtr drop, size_t phase);

    RtAgent agent_;
    std::set<DropPtr> drops_;
};
