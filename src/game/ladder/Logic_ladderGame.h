#pragma once

#include <string>

#include "game/ladder/Widget_ladderResult.h"
#include "game/match/MatchGame.h"

// A ladder match: for a star, without a stake.
class Logic_ladderGame : public MatchGame {
public:
    // The match as the server made it.
    Logic_ladderGame(RtAgent& logic, const ModuleArgs& args);

private:
    void settle(const std::string& result) override;
    std::string clubID() const override;
    void leave() override;
    void bookLoss(std::function<void()> done) override;
    void refresh(std::function<void()> done); // the player's place on the ladder
    void showResult(const std::string& result, const PraiseRows::Pair& chips);
    void logChange() const;

    const int startLv_, startStars_;
    Own<Widget_ladderResult> panel_;
};
