#include "game/developer/displayProfiler.h"

#include <fmt/core.h>

#include "host/App.h"
#include "host/print.h"
#include "toolkit/display/Stages.h"
#include "toolkit/gameui/UIBase.h"

namespace {

void showTree(const DisplayNode& node, int depth, int maxLevel) {
    const std::string name = node.uiObject ? "【" + node.uiObject->name() + "】" : "node";
    print("{:{}}{}\n", "", 4 * depth, name);
    if (depth > maxLevel) return;
    for (const NodePtr& child : node.children()) showTree(*child, depth + 1, maxLevel);
}

int showAgents(RtAgent& agent, int depth, int maxLevel) {
    int count = 1;
    print("{:{}}rtAgent {}\n", "", 4 * depth, agent.name());
    if (depth <= maxLevel)
        agent.eachChild([&](RtAgent& child) { count += showAgents(child, depth + 1, maxLevel); });
    return count;
}

} // namespace

namespace displayProfiler {

size_t getStageCount() {
    return the<Stages>().getStages().size();
}

int getNodeCount(const DisplayNode& node) {
    int count = 1;
    for (const NodePtr& child : node.children()) count += getNodeCount(*child);
    return count;
}

void showChildTree(const DisplayNode& node, int maxLevel) {
    showTree(node, 1, maxLevel);
}

std::string stageReport() {
    std::string stages;
    int total = 0;
    for (const Stage2DPtr& stage : the<Stages>().getStages()) {
        const int count = getNodeCount(stage->root());
        stages += fmt::format(" |{}: {}", stage->name, count);
        total += count;
    }
    return fmt::format("{}\t| TOTAL:\t{}\t|", stages, total);
}

} // namespace displayProfiler

void runtimeProfiler::showAll(int maxLevel) {
    print("Total RtAgent Count:{}\n", showAgents(RtAgent::root(), 1, maxLevel));
}
