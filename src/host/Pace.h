#pragma once

#include <algorithm>
#include <cmath>

// How many steps of the game each picture stands for, so that the game runs at one speed on every display.
// All times are in steps.
class Pace {
public:
    int steps(double passed) {
        // After a long stop the game goes on where it was; it only catches up where most pictures take long.
        const double most = std::clamp(2 * usual_, 5.0, 15.0);
        usual_ += (std::min(passed, most) - usual_) / 4;
        due_ = std::min(due_ + passed, most);
        int whole = static_cast<int>(std::lround(due_));
        // On a display of nearly 60 pictures a second some would show two steps, others none. Forgetting a
        // little of the rest gives each its own.
        if (whole > 0) due_ = (due_ - whole) * 0.99;
        return whole;
    }
    double untilNext() const { return 1 - due_; }

private:
    double due_ = 1, usual_ = 1;
};
