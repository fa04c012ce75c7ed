#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

namespace {

constexpr double lessonGems = 10;

Record finishGameGuide(Player& player, const Record& args) {
    player.record.at("guide").set(args["guideId"].text(), true);
    return {};
}

// Pays once for each guide.
Record finishGuide(Player& player, const Record& args) {
    if (!player.record["guide"][args["guideId"].text()]) player.gain("gem", lessonGems);
    finishGameGuide(player, args);
    return data(Record::table({{"gem", player.get("gem")}}));
}

} // namespace

void addGuideRows(Commands& commands) {
    commands.add("guide.finishGameGuide", finishGameGuide);
    commands.add("guide.finishGuide", finishGuide);
}

} // namespace server
