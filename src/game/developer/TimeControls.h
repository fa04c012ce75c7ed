#pragma once

#include "host/Event.h"
#include "host/Input.h"

// Makes the game's time run faster, slower or not at all: the agents of the director's layers follow, the
// connection lives on. Timers follow the ratio; balls roll a step a frame, whatever it is.
//     Left, Right: half, double      1 to 9: that many times      - and +: a little      Space: stop, go on
class TimeControls {
public:
    TimeControls();

    double ratio() const { return ratio_; }
    bool paused() const { return paused_; }

private:
    void take(const std::string& key);
    void apply() const;

    double ratio_ = 1;
    bool paused_ = false;
    Listeners listeners_;
};
