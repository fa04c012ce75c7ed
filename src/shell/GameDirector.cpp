/*
 * Builds a stage and an agent for each layer and enters modules by key. What runs on a layer hangs
 * from its agent, so refreshStage ends it by removing the agent and puts a new one in its place.
 * `moudle` looks up the row, notes the module unless it is an overlay, fires evEnter and calls
 * `make` with the "logic" agent. `leaveFor` is the way from one module to the next.
 */
#include "shell/GameDirector.h"

#include <algorithm>
#include <stdexcept>

#include "host/App.h"
#include "host/NativeUi.h"
#include "shell/Dialog_pushTips.h"
#include "toolkit/display/Stages.h"
#include "toolkit/ui/Node.h"

namespace {
// From the bottom to the top.
constexpr const char* layerNames[] = {"bgColor", "scene",      "time",  "pool",  "action",
                                      "dialog",  "memoryTest", "UI_GM", "audio", "logic"};
} // namespace

void Module::remove() {
    listeners_.clear();
    rtAgent.remove();
    letGo(*this);
}

void Module::leaveFor(const std::string& key, const ModuleArgs& args) {
    // Asked before anything is removed, or the player would be left with no module at all.
    if (!the<GameDirector>().isBuilt(key, args)) {
        toast(toasts::notOpen);
        return;
    }
    remove();
    the<GameDirector>().moudle(key, args);
}

GameDirector::GameDirector(std::vector<ModuleEntry> moudleList) : moudleList_(std::move(moudleList)) {
    for (const char* name : layerNames) {
        Layer layer{name, nullptr, nullptr};
        // The background colour has a stage of another type, kept in bgColor_; its layer's `stage`
        // stays null, which the code below tests for.
        if (layer.name == "bgColor") {
            bgColor_ = the<Stages>().newBgColorStage();
            bgColor_->name = name;
        } else {
            layer.stage = the<Stages>().newStage2D(name);
        }
        renew(layer);
        layers_.push_back(std::move(layer));
    }
}

GameDirector::~GameDirector() {
    for (Layer& layer : layers_) {
        // The agent ends first, while the stage that its parts stand on is still there.
        layer.agent->remove();
        if (layer.stage) the<Stages>().removeStage(*layer.stage);
    }
    the<Stages>().removeStage(*bgColor_);
}

// The stage's touch root belongs to the layer, not to the first scene on it: touches would otherwise end with
// that scene.
void GameDirector::renew(Layer& layer) {
    layer.agent = std::make_shared<RtAgent>(RtAgent::root(), layer.name);
    if (layer.stage) ui::getOrRegisterNode(*layer.agent, *layer.stage);
}

GameDirector::Layer& GameDirector::layer(std::string_view name, const char* what) {
    auto found = std::find_if(layers_.begin(), layers_.end(), [&](const Layer& l) { return l.name == name; });
    // An unknown name is an error of the program, so it throws; "stage:" or "rtAgent:" in front
    // tells which call asked.
    if (found == layers_.end()) throw std::logic_error(what + std::string(name) + "不存在！");
    return *found;
}

const std::shared_ptr<Stage2D>& GameDirector::getStagePtr(std::string_view name) {
    Layer& found = layer(name, "stage:");
    if (!found.stage) throw std::logic_error("bgColor is no 2D stage");
    return found.stage;
}

Stage2D& GameDirector::getStage(std::string_view name) {
    return *getStagePtr(name);
}

RtAgent& GameDirector::getRtAgent(std::string_view name) {
    return *layer(name, "rtAgent:").agent;
}

void GameDirector::refreshStage() {
    for (Layer& layer : layers_) {
        // The colour has no 2D stage to clear, and the "audio" agent carries the music fades,
        // which must not break off.
        if (layer.name == "bgColor" || layer.name == "audio") continue;
        layer.agent->remove();
        bury(std::move(layer.agent));
        layer.stage->clear();
        // From here getRtAgent gives the new agent; a child taken from the old one doesn't carry
        // over.
        renew(layer);
    }
    // Fired after the loop, so that a listener finds every layer renewed and can build on it.
    evRefreshed();
}

const ModuleEntry& GameDirector::entry(const std::string& key) const {
    auto found =
        std::find_if(moudleList_.begin(), moudleList_.end(), [&](auto& entry) { return key == entry.key; });
    if (found == moudleList_.end()) throw std::logic_error("GameDirector:无法找到对应的模块名称:" + key);
    return *found;
}

bool GameDirector::isBuilt(const std::string& key, const ModuleArgs& args) {
    // For "generalLoading" the first argument is the key of the module behind it: with {"main"}
    // both rows need a `make`, without arguments only its own. A key that is in no row throws
    // instead of giving false.
    return entry(key).make && (key != "generalLoading" || args.empty() || entry(args[0].text()).make);
}

void GameDirector::moudle(const std::string& key, const ModuleArgs& args) {
    const ModuleEntry& module = entry(key);
    // Returns before entered_ and evEnter, so the present module stays the entered one.
    if (!module.make) return the<NativeUi>().confirm("模块“" + key + "”还没有建好。", "警告", "确定");
    // Set before evEnter, so that its listeners already read the new module. An overlay leaves it
    // alone: `entered` keeps naming what lies below.
    if (!module.isOverlay) entered_ = {key, args};
    evEnter();
    module.make(getRtAgent("logic"), args);
}
