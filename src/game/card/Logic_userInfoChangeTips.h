#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/card/Dialog_levelUpTips.h"
#include "host/Own.h"
#include "host/RtAgent.h"

// Books what a finished match has changed in the player, and tells of a new level and a new title before the
// match's own result is shown. What was booked elsewhere since the last time is told, too.
class Logic_userInfoChangeTips : public Removable {
public:
    explicit Logic_userInfoChangeTips(RtAgent& owner);
    void remove() override { agent_.remove(); }

    struct Outcome { // of a match, as `experience::rewardOf` takes it
        int sysID = 0, level = 0;
        std::string result;
    };
    void check(const Outcome& outcome, std::function<void()> done = {}); // books, and shows nothing
    void show(const Outcome& outcome, std::function<void()> done = {});
    void show(std::function<void()> done); // nothing is left to book
    static void fetch(); // for who doesn't wait for the result: the server says what it has booked

private:
    void checkTitleName(std::function<void()> done);
    void titleCame(const std::vector<std::string>& title);
    void showNext(std::function<void()> done);

    RtAgent agent_;
    bool isTitleNew_ = false;
    Own<Dialog_levelUpTips> levelUp_;
};
