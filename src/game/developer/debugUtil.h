#pragma once

#include <functional>
#include <string>
#include <vector>

#include "host/RtAgent.h"

// Where the program spends its time, and how it came to where it is.
namespace debugUtil {

// A timer of the processor's time notes the running function a thousand times a second.
void startProfileHook();
void finishProfile();
void resetProfile();
struct Sampled {
    std::string name;
    int count;
};
std::vector<Sampled> currentProfile(); // the highest count first
void printCurrentProfile();

void printStack();
// Asked once a frame: where it holds, the program stops in the debugger that is attached, or prints its
// stack.
[[nodiscard]] Timer breakPointCondition(RtAgent& agent, std::function<bool()> condition);

} // namespace debugUtil
