#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/famous/FamousGame.h"
#include "game/match/Logic_praise.h"
#include "session/famousLevel.h"

// A level of a city. Its turns are kept, and the server judges them at the end: who leaves before has lost
// nothing, and won nothing.
class FamousLevel : public FamousGame {
protected:
    FamousLevel(RtAgent& logic, const std::string& tableID, const ModuleArgs& args);
    // From which the level counts, as the server said when it was started. What has come back since is for
    // the next one.
    static int livesOf(const ModuleArgs& args);
    void begin(TableMap map); // the balls lie there, and the rules open

    void leave() override;
    void confirmExit() override;

    void keepTurn(std::optional<pool::Shot> shot, bool isFreeBall = false);
    // Asks for the verdict. The mode hears it at once, and shows it when everything on the table has ended.
    void finish();
    virtual void judged(const Record& verdict) = 0;
    virtual void showResult() = 0;
    bool isWon() const { return result_ == "win"; }

    void log(const char* event) const; // of this level
    static void logClick(const char* event);

    const std::string levelID_;
    const FamousStage& stage_;

private:
    void claimKnowledge();
    void end(const Record& verdict);
    void showVerdict();

    std::vector<famousLevel::Turn> turns_;
    std::string result_; // "win" or "lose"
};
