#include <algorithm>

#include "server/Commands.h"
#include "server/GameServer.h"
#include "server/drops.h"

namespace server {

namespace {

constexpr int days = 7, mostStars = 3;

// The drops of the daily sign-in: each star of the day's game earns one more.
constexpr const char* rewards[days][mostStars] = {
    {"46102149", "46104004", "56101046"}, // chips, pieces, gems
    {"46102149", "46103001", "56101046"}, // chips, a ticket, gems
    {"46102151", "46104004", "26107031"}, // chips, pieces, a green part
    {"46102151", "46104008", "56101047"}, // chips, pieces, gems
    {"46102151", "46103001", "26107031"}, // chips, a ticket, a green part
    {"46102151", "46104008", "56101047"}, // chips, pieces, gems
    {"56101047", "26107031", "16113001"}, // gems, a green part, a day as VIP
};
// Chalking the cue, a game of hands, sharp eyes.
constexpr const char* games[] = {"11802000", "11804000", "11805000"};

bool isDoneToday(const Player& player) {
    return player.record["checkin"]["day"].integer() == player.server.today();
}

Record getCheckinInfo(Player& player, const Record&) {
    if (isDoneToday(player)) return refuse(signedInToday);
    const Record& checkin = player.record.at("checkin").set("opened", player.server.today());
    const int times = checkin["times"].integer();
    Record rewardInfo = Record::list(), gameList = Record::list();
    for (int day = 0; day < days; ++day) {
        const int earned = day < times % days ? checkin["stars"][day + 1].integer() : 0;
        Record& entries = rewardInfo.append(Record::list()).at(day + 1);
        for (int star = 0; star < mostStars; ++star)
            entries.append(Record::table({{"id", rewards[day][star]}, {"isReward", star < earned}}));
        gameList.append(Record::table({{"gameId", games[day % std::size(games)]}}));
    }
    return data(Record::table({{"times", times}, {"rewardInfo", rewardInfo}, {"gameList", gameList}}));
}

// The day that the game was begun for: one that ends after midnight leaves the new day's to be played.
int dayOfResult(const Player& player) {
    const Record& checkin = player.record["checkin"];
    const int today = player.server.today(), opened = checkin["opened"].integer();
    return opened == today - 1 && checkin["day"].integer() < opened ? opened : today;
}

// Who comes and plays badly still gets the first reward.
Record getCheckinResult(Player& player, const Record& args) {
    if (isDoneToday(player)) return refuse(signedInToday);
    const int day = dayOfResult(player);
    const int times = player.record["checkin"]["times"].integer();
    const int stars = std::clamp(args["stars"].integer(), 1, mostStars);
    Record rows = Record::list();
    for (int star = 0; star < stars; ++star)
        rows.append(rollDrop(player.server, rewards[times % days][star]));
    for (const Record& row : rows.items()) grant(player, row);
    Record& checkin = player.record.at("checkin");
    checkin.set("day", day);
    checkin.set("times", times + 1);
    checkin.at("stars").set(times % days + 1, stars);
    player.did("checkin");
    return data(rows);
}

} // namespace

void addCheckinRows(Commands& commands) {
    commands.add("userProfile.getCheckinInfo", getCheckinInfo);
    commands.add("userProfile.getCheckinResult", getCheckinResult);
}

} // namespace server
