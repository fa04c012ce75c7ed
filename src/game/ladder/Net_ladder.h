#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/ladder/Config_ladder.h"
#include "shell/GameNet.h"

// The player's own place on the ladder, and its requests: `the<Net_ladder>()`.
class Net_ladder : public GameNet {
public:
    // Callbacks get the error first and then the reply's `data`.

    void getLadderInfo(Answer callback = {});
    void getLadderRank(Answer callback = {}); // at the top level only; else called back at once
    // Last week's settlement {ladder, reward}, which becomes the record. An error: there is none.
    void getLadderMonthReward(Answer callback = {});
    // The last one {before, reward} until its box is opened, also in a later run; else empty.
    Record getUnopened() const;
    void boxOpened();
    // Waits for an opponent. Called back with the whole reply: the match.
    void apply(Record args, Answer callback = {});
    void cancelApply(Answer callback = {});
    // How many play right now, invented on the spot.
    void getLadderCountOL(std::function<void(int count)> callback);

    bool known() const { return known_; } // false until the record that was asked for last is there
    const LadderInfo& getBaseInfo() const { return info_; }
    int getLV() const { return info_.lv; }
    void setLV(int lv) { info_.lv = lv; }
    int getCurLVStar() const { return info_.star; }
    void setCurLVStar(int star) { info_.star = star; }
    int getOwnedStarNum() const { return info_.starNum; }
    double getWinRate() const; // from 0 to 1
    std::optional<int> getRank() const { return info_.rank; }

private:
    LadderInfo info_;
    bool known_ = false;
};
