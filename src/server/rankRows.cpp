#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

namespace {

constexpr double reckoning = 300; // seconds between two standings
constexpr int mostRows = 50;

double chips(const Player& player) {
    return player.get("chip");
}
double level(const Player& player) {
    return player.get("lv");
}
double masterStars(const Player& player) {
    double stars = player.get("masterStars"); // of those who have no levels of their own
    for (int city = 1; city <= 3; ++city)
        for (const Record& played : player.record["masterLevelProgress"][city].items())
            stars += played["star"].number();
    return stars;
}
double cueLevels(const Player& player) {
    double levels = 0;
    for (const Record& cue : player.record["ownedCues"].items()) levels += cue["lv"].number();
    return levels;
}
double famousScore(const Player& player) {
    return player.record["famous"]["bestScore"].number();
}

constexpr struct {
    const char* name;
    double (*value)(const Player& player);
} boards[] = {
    {"Coin", chips}, {"Lv", level}, {"Master", masterStars}, {"Cue", cueLevels}, {"Famous", famousScore}};

// The standings of a board, until they are reckoned anew.
class Board {
public:
    Board(GameServer& server, double (*value)(const Player&)) : server_(server), value_(value) {}

    Record page(int start, int count) {
        reckon();
        Record rows = Record::list();
        const int all = static_cast<int>(standings_.size());
        start = std::clamp(start, 1, all + 1);
        const int end = std::min(start + std::min(count, mostRows), all + 1);
        for (int place = start; place < end; ++place) {
            const Standing& row = standings_[place - 1];
            const Player& player = *row.player;
            rows.append(Record::table({{"index", place},
                                       {"info", Record::table({{"head", player.record["head"]},
                                                               {"nickname", player.record["nickname"]}})},
                                       {"rankValue", row.value},
                                       {"indexChange", row.change}}));
        }
        return Record::table({{"rank", rows}, {"nextTime", std::max(1.0, next_ - server_.now())}});
    }

    Record own(const Player& player) {
        reckon();
        const auto row = std::ranges::find(standings_, &player, &Standing::player);
        if (row == standings_.end())
            return Record::table(
                {{"rankData", Record::table({{"index", -1}, {"rankValue", value_(player)}})}});
        return Record::table({{"rankData", Record::table({{"index", row - standings_.begin() + 1},
                                                          {"rankValue", row->value}})}});
    }

private:
    struct Standing {
        const Player* player;
        double value;
        int change = 0;
    };

    // Who has nothing to show isn't ranked.
    void reckon() {
        if (server_.now() < next_) return;
        next_ = server_.now() + reckoning;
        std::map<const Player*, int> before;
        for (size_t i = 0; i < standings_.size(); ++i) before[standings_[i].player] = static_cast<int>(i);
        standings_.clear();
        auto add = [&](const Player& player) {
            if (const double value = value_(player); value > 0) standings_.push_back({&player, value});
        };
        for (auto& [uid, player] : server_.players()) add(*player);
        for (auto& guest : server_.house()) add(*guest);
        std::ranges::stable_sort(standings_, std::greater(), &Standing::value);
        for (size_t i = 0; i < standings_.size(); ++i)
            if (auto place = before.find(standings_[i].player); place != before.end())
                standings_[i].change = place->second - static_cast<int>(i);
    }

    GameServer& server_;
    double (*value_)(const Player&);
    std::vector<Standing> standings_;
    double next_ = 0;
};

} // namespace

void addRankRows(GameServer& server) {
    for (auto& [name, value] : boards) {
        auto board = std::make_shared<Board>(server, value);
        server.commands.add("rank.get" + std::string(name) + "Rank", [board](Player&, const Record& args) {
            return board->page(args["start"].integer(1), args["count"].integer());
        });
        server.commands.add("rank.getUser" + std::string(name) + "Rank",
                            [board](Player& player, const Record&) { return board->own(player); });
    }
}

} // namespace server
