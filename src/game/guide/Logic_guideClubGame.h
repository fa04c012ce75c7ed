#pragma once

#include "game/club/ClubMatch.h"

// A first match in a club, against the weakest of the house. The coach sits in the opponent's place, and his
// hand plays the opponent's shots.
class Logic_guideClubGame : public ClubMatch {
public:
    Logic_guideClubGame(RtAgent& logic, const ModuleArgs& args);

private:
    void openOwnCard() override {} // it would cover what the coach says
    void addOpponent() override;
    void settle(const std::string& result) override;
    void showResult(const ClubOutcome& outcome) override;
    void report(GameNet::Answer done) override;
    void leave() override;
    void refused(const Record& err) override;
    void bookLoss(std::function<void()> done) override;
    void say(const char* guideID);

    bool hasPlayed_ = false; // somebody has
};
