#pragma once

#include <string>

#include "game/club/Config_club.h"
#include "game/match/MatchGame.h"

// A match in a city's club: the winner takes both stakes.
class Logic_clubGame : public MatchGame {
public:
    // The club's id, and the match as the server made it.
    Logic_clubGame(RtAgent& logic, const ModuleArgs& args);

private:
    void settle(const std::string& result) override;
    void leave() override;
    void bookLoss(std::function<void()> done) override;
    Logic_userInfoChangeTips::Outcome outcome(const std::string& result) const;
    void showResult(const ClubOutcome& outcome);
    void replay();
    void opponentWants(bool another);
    int city() const { return club_.id[4] - '0'; }
    Widget_clubResult& panel() { return *scene_->resultLogic->clubResultWidget; }

    const Club& club_;
    bool isReplay_ = false; // the player wants a rematch
    Timer leaving_;
};
