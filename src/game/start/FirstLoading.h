#pragma once

#include <string>

#include "game/start/Scene_loading.h"
#include "shell/GameDirector.h"

// The way from the sign-in into the game: fetches what the server knows of the player, and leads on to the
// lobby, or to where a new player stands.
class FirstLoading : public Module {
public:
    explicit FirstLoading(RtAgent& logic);
    void remove() override;

    // The module that is the player's next: role creation, a lesson, or the lobby.
    static std::string route();

private:
    void fetch();
    void fetched();
    void askToRetry();
    void preload(const std::string& next);
    void logOnce(const std::string& event);

    Own<Scene_loading> scene_;
    bool known_ = false; // the profile has come
};
