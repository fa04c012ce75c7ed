#pragma once

#include <map>
#include <string>

#include "host/RtAgent.h"

// Prints each picture and sound that is loaded or released, and every ten seconds what the game holds.
class MemoryMonitor {
public:
    MemoryMonitor();

    struct Held {
        double bytes = 0;
        int count = 0;
    };
    using ByType = std::map<std::string, Held>;
    Event<const ByType&, double> evRes; // after each change, with the bytes of all
    const ByType& held() const { return held_; }

private:
    void resource(const std::string& type, const std::string& uri, double bytes, bool loaded);
    void report() const;

    RtAgent agent_;
    ByType held_;
    double total_ = 0;
    Listeners listeners_;
};
