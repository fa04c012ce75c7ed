#pragma once

#include <functional>

#include "host/Own.h"
#include "shell/GameAction.h"
#include "toolkit/gameui/CCSRoot.h"
#include "toolkit/gameui/gameui.h"

// A part of the cue screens, on a nested layout of theirs that it builds and takes away.
class CueLayer : public Removable {
public:
    using Done = std::function<void()>;
    void remove() override;

    gameui::Symbols symbols;
    gameui::Selectors selectors;

protected:
    CueLayer(gameui::CCSRoot& place, const char* layoutKey);
    void lock(); // none of its controls reacts
    void unlock();
    void play(std::string_view clip, Done done) { action_->play(clip, std::move(done)); }
    void onTap(const std::string& button, std::function<void()> handler);

    gameui::CCSRoot& place_;
    RtAgent rtAgent;
    Listeners listeners_;

private:
    Own<GameAction> action_;
};
