#pragma once

#include <functional>

#include "host/Geometry.h"
#include "shell/GameAction.h"

// The pale image of a ball where it shall go: the cue ball's in the middle of the rings.
class Action_centerPoint : public GameAction {
public:
    explicit Action_centerPoint(UIBase& father, int ball = 0);
    void appear(std::function<void()> done = {}) { play("masterCenterPoint_in", std::move(done)); }
    void disappear(std::function<void()> done = {}) { play("masterCenterPoint_out", std::move(done)); }
    void pop() { play("masterCenterPoint_wait"); }
};

// Three rings on the cloth around a place that counts, the inner one first. Places are those of the table.
class Action_halo : public GameAction {
public:
    enum class Color { blue, yellow };
    using Done = std::function<void()>;
    Action_halo(UIBase& father, Color color);

    Own<Action_centerPoint> centerPointAction;

    static constexpr int ringCount = 3; // ring 0: outside of them all
    // The ring that reaches as far as this from the middle; `radius` is that of the outer one.
    static int ringAt(double distance, double radius);

    void appear(Point place, double radius, Done done = {});
    void disappear(Done done = {});
    void moveHalo(Point place, double radius, Done done = {});
    void haloGlow(int ring, int count, Done done = {});
    void oneHaloDisappear(int ring); // it breaks
};
