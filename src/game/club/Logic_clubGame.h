#pragma once

#include <string>

#include "game/club/ClubMatch.h"

// A match in a city's club, after which both may want another one.
class Logic_clubGame : public ClubMatch {
public:
    Logic_clubGame(RtAgent& logic, const ModuleArgs& args);

private:
    void settle(const std::string& result) override;
    void leave() override;
    void bookLoss(std::function<void()> done) override;
    Logic_userInfoChangeTips::Outcome outcome(const std::string& result) const;
    void showResult(const ClubOutcome& outcome) override;
    void replay();
    void showReplayButton(); // to whom it can still bring a rematch
    void opponentWants(bool another);
    int city() const { return club_.id[4] - '0'; }

    bool isReplay_ = false;     // the player wants a rematch
    bool isRematchOpen_ = true; // until the opponent wants none, or has left
    Timer leaving_;
};
