#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "host/DisplayNode.h"
#include "host/Own.h"
#include "host/Record.h"
#include "host/RtAgent.h"
#include "shell/standing.h"

using ModuleArgs = std::vector<Record>;

// The controller of one screen or flow.
class Module : public Removable {
public:
    explicit Module(RtAgent& logic) : rtAgent(logic, "module") {}
    void remove() override; // a subclass takes its screen down first

protected:
    // Removes this module, then enters the next. When that isn't built, the player is told so and stays.
    void leaveFor(const std::string& key, const ModuleArgs& args = {});

    RtAgent rtAgent;
    Listeners listeners_;
};

// One that has nothing but its screen to take down.
template <class Screen>
class ScreenModule : public Module {
public:
    explicit ScreenModule(RtAgent& logic, Own<Screen> scene = own<Screen>())
        : Module(logic), scene_(std::move(scene)) {}
    void remove() override {
        scene_.reset();
        Module::remove();
    }

protected:
    Own<Screen> scene_;
};

// One row of the module list. An empty `make`: the module isn't built yet, and the player is told so.
struct ModuleEntry {
    const char* key;
    std::function<void(RtAgent& logic, const ModuleArgs& args)> make;
    bool isOverlay = false; // the one below goes on
};

// The `make` of a module's row: {"main", enter<Logic_main>}.
template <class T>
void enter(RtAgent& logic, const ModuleArgs& args) {
    if constexpr (std::is_constructible_v<T, RtAgent&, const ModuleArgs&>)
        stand<T>(logic, args);
    else
        stand<T>(logic);
}

// Holds the ten layers on which everything stands, and enters modules by key.
class GameDirector {
public:
    explicit GameDirector(std::vector<ModuleEntry> moudleList);
    ~GameDirector();

    BgColorStage& bgColor() { return *bgColor_; }
    Stage2D& getStage(std::string_view layer);
    const std::shared_ptr<Stage2D>& getStagePtr(std::string_view layer);
    // The layer's agent of now; a refresh ends it. Take a child agent from it.
    RtAgent& getRtAgent(std::string_view layer);

    // Ends everything that runs on the layers, and clears them, but for the background colour and the music.
    void refreshStage();
    Event<> evRefreshed;

    void moudle(const std::string& key, const ModuleArgs& args = {});
    Event<> evEnter; // another module is about to be made: for what lies over the one before
    struct Entered {
        std::string key;
        ModuleArgs args;
    };
    const Entered& entered() const { return entered_; } // the last one, below what lies over it
    // Whether the module is there, and, for a loading screen, the one that it leads to.
    bool isBuilt(const std::string& key, const ModuleArgs& args = {});

private:
    struct Layer {
        std::string name;
        std::shared_ptr<Stage2D> stage; // none for the background colour
        std::shared_ptr<RtAgent> agent;
    };
    void renew(Layer& layer);
    Layer& layer(std::string_view name, const char* what);
    const ModuleEntry& entry(const std::string& key) const;

    std::vector<ModuleEntry> moudleList_;
    std::shared_ptr<BgColorStage> bgColor_;
    std::vector<Layer> layers_;
    Entered entered_;
};
