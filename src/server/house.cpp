#include "server/house.h"

#include <array>

#include "server/GameServer.h"
#include "session/praise.h"

namespace server {

namespace {

struct Guest {
    const char *name, *cue;
    int lv, win, lose; // matches
    std::array<int, 3> praise;
    bool vip = false;
};

// From the one who has just learned it to the one whom nobody beats.
constexpr Guest guests[] = {{"巧克粉小白", "10401001", 3, 12, 31, {18, 9, 22}},
                            {"开球就进", "10401002", 6, 40, 66, {41, 20, 15}},
                            {"袋口守门员", "10401003", 9, 77, 91, {22, 33, 47}},
                            {"慢慢瞄准", "10401004", 13, 130, 128, {35, 61, 40}},
                            {"弧线姑娘", "10401005", 17, 188, 160, {52, 48, 66}, true},
                            {"老城区阿强", "10401006", 21, 260, 214, {63, 57, 49}},
                            {"左手一杆", "10401007", 26, 345, 250, {58, 72, 61}},
                            {"台呢上的猫", "10401008", 31, 420, 281, {70, 66, 74}, true},
                            {"定杆先生", "10402001", 37, 560, 322, {77, 81, 69}},
                            {"翻袋大叔", "10402002", 43, 702, 350, {82, 76, 88}},
                            {"静音球房", "10402003", 50, 905, 381, {88, 90, 84}, true},
                            {"清台夜行人", "10403001", 58, 1240, 402, {95, 93, 97}, true}};

} // namespace

std::vector<std::unique_ptr<Player>> makeHouse(GameServer& server) {
    std::vector<std::unique_ptr<Player>> house;
    for (const Guest& guest : guests) {
        const int number = int(house.size()) + 1;
        Record record = Record::table({{"nickname", guest.name},
                                       {"head", std::to_string(16108002 + 2 * (number - 1))},
                                       {"lv", guest.lv},
                                       {"chip", 2000.0 * guest.lv * guest.lv},
                                       {"current_cue", guest.cue}});
        server.commands.fill(record);
        Record& stat = record.at("stat");
        stat.set("win", guest.win);
        stat.set("lose", guest.lose);
        stat.set("times", (guest.win + guest.lose) % roundOfMatches);
        const char* const skills[] = {"breakPraise", "farPraise", "stopPraise"};
        for (size_t i = 0; i < guest.praise.size(); ++i) stat.at("attr").set(skills[i], guest.praise[i]);
        record.set("masterStars", 2 * guest.lv);
        record.at("famous").set("bestScore", 40 * guest.win);
        record.set("ownedCues",
                   Record::list({Record::table(
                       {{"id", guest.cue}, {"lv", guest.lv / 2}, {"quality", 1 + guest.lv / 15}})}));
        record.at("ladder").set("lv", std::max(0, 15 - guest.lv / 4));
        auto& player = house.emplace_back(
            std::make_unique<Player>(server, "9" + std::to_string(10000 + number), record));
        if (guest.vip) player->addVipDays(30);
        player->brain = [](const Record&) {}; // until somebody gives them something to do
    }
    return house;
}

} // namespace server
