#pragma once

#include <algorithm>
#include <cmath>
#include <span>

// Keeps a mix of many loud sounds within what a device can play: it turns all of them down together for as
// long as they are too loud, and slowly up again. What was quiet enough stays as it was.
class Limiter {
public:
    // Stereo, a frame in two samples; 1 is the loudest that can be played.
    void run(std::span<float> samples) {
        constexpr float ceiling = 0.97f, release = 0.9998f; // a frame: 8 dB in a tenth of a second
        for (size_t i = 0; i + 1 < samples.size(); i += 2) {
            loudest_ = std::max({loudest_ * release, std::abs(samples[i]), std::abs(samples[i + 1])});
            const float gain = loudest_ > ceiling ? ceiling / loudest_ : 1;
            samples[i] *= gain;
            samples[i + 1] *= gain;
        }
    }

private:
    float loudest_ = 0;
};
