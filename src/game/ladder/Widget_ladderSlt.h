#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/ladder/Config_ladder.h"
#include "game/ladder/Widget_ladderStars.h"
#include "shell/GameAction.h"

// A rung of the ladder slides to the place of the one above or below it.
class Action_ladderSlt : public GameAction {
public:
    explicit Action_ladderSlt(const gameui::Symbols& slot) : GameAction("slt_ladder", slot) {}
    enum class Way { up, down };
    void move(Way way, std::function<void()> done) {
        play(way == Way::up ? "ladder_up" : "ladder_down", std::move(done));
    }
};

// A rung of the ladder: its emblem and name, and the player's stars on it or, at the top, their rank.
class Widget_ladderSlt : public GameWidget {
public:
    Widget_ladderSlt(RtAgent& owner, UIBase& father);

    void setSurface(const LadderInfo& info);

    Own<Action_ladderSlt> sltAction;
    Own<Widget_ladderStars> starsWidget; // none at the top

private:
    std::shared_ptr<Picture> iconBg_, icon_;
};
