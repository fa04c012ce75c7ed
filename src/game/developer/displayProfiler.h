#pragma once

#include <string>

class DisplayNode;
class RtAgent;

// Counts and prints what lives: the nodes of the stages, and the agents.
namespace displayProfiler {
size_t getStageCount();
int getNodeCount(const DisplayNode& node); // with all below it
void showChildTree(const DisplayNode& node, int maxLevel = 20);
std::string stageReport(); // the nodes of each stage, and of all
} // namespace displayProfiler

namespace runtimeProfiler {
void showAll(int maxLevel = 20); // every agent by its name, and how many there are
}
