#pragma once

#include <functional>

#include "shell/GameAction.h"

// The flight of a light into the box above it.
class Action_famousBoxLightFX : public GameAction {
public:
    using Done = std::function<void()>;
    Action_famousBoxLightFX(UIBase& father, int number);

    void move(Done done = {});
    void diappear(Done done = {}); // where it has arrived

private:
    const int number_;
};

// One of the three lights under a city's last treasure box: it burns when the box with its number, from 1,
// has been opened.
class Action_famousBoxLight : public GameAction {
public:
    using Done = std::function<void()>;
    Action_famousBoxLight(UIBase& father, int number); // hidden

    void appear(Done done = {});    // nothing when it burns
    void disappear(Done done = {}); // nothing when it doesn't
    void stay();

    Own<Action_famousBoxLightFX> fxAction;

private:
    bool isShown_ = false;
};
