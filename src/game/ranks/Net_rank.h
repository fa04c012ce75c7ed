#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/profile/Templates.h"
#include "shell/GameNet.h"

// A place on a leaderboard.
struct RankRow {
    explicit RankRow(const Record& record);

    int index = 0; // the place; -1: none
    std::string head, nickname, value;
    int change = 0; // places won since the board's last day of reckoning
};

// The leaderboards: 1 chips, 2 level, 3 master road, 4 cues, 5 famous mode. `the<Net_rank>()` keeps each
// until the server reckons it anew.
class Net_rank : public GameNet {
public:
    static constexpr int rankCount = 10; // the places that are shown

    void getRank(int type);     // answered by evRefresh, with whole pages
    void getSelfRank(int type); // answered by evSelfRank

    Event<int, const std::vector<RankRow>&> evRefresh;
    Event<int, const RankRow&> evSelfRank;

private:
    struct Board {
        std::vector<RankRow> rows;
        double ends = 0; // when the server reckons anew
    };
    void fetch(int type, int start);

    std::map<int, Board> boards_;
    int current_ = 0;
};

// How a board looks on its tab, and what its values are called.
struct RankType {
    TextureRecord icon, name;
    std::string title, valueIcon; // valueIcon stands before the value
};
namespace Config_rank {
std::vector<RankType> getRankTypeData(); // in their order
}
