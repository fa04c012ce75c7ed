#pragma once

#include <functional>
#include <string>

#include "shell/GameLayout.h"

// A full-screen scene. It starts the music of its layout, and has a state that screens follow with their
// animations.
class GameScene : public GameLayout {
public:
    using Continue = std::function<void()>;

    // Leaving and entering happen only when the listeners call what they are given, at once or later. When
    // all do so at once the order is post, leave, pre, enter, change.
    void changeState(const std::string& state);
    void setState(std::string state) { state_ = std::move(state); }
    const std::string& getState() const { return state_; }
    Event<const std::string&, const Continue&> evPostState, evPreState;
    Event<const std::string&> evLeaveState, evEnterState;
    Event<const std::string&, const std::string&> evChangeState; // old, new

    // The sounds of controls that the scene has built itself.
    void addAutoSound(const gameui::Selectors& controls);
    static const std::string& getPlistUri(const std::string& sheet);

protected:
    // Nested layouts can wait until `createInner` builds them.
    enum class Inner { now, later };
    explicit GameScene(const std::string& layoutKey, Inner inner = Inner::now);
    void createInner(std::string_view name); // "CSD_cueList"; its names join the scene's

private:
    std::string state_ = "default";
};
