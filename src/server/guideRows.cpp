#include <algorithm>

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

// The first lessons tell what a player is good at, a steady aim or a fine touch, and so give the first title.
Record guideTitleRole(Player& player, const Record& args) {
    Record& powers = player.record.at("stat").at("attr");
    if (powers.empty()) {
        const bool aims = args["averageAngle"].number() <= args["averageVigor"].number();
        const int won = std::min(3, static_cast<int>(args["winLevel"].size()));
        powers.set(aims ? "farPraise" : "stopPraise", 10 + 10 * won);
    }
    Record title;
    player.server.ask(player, "userProfile.getTitleRole", {},
                      [&](const Record& reply) { title = reply["data"]; });
    return data(Record::table({{"titleRole", title}}));
}

} // namespace

void addGuideRows(Commands& commands) {
    commands.add("guide.finishGameGuide", finishGameGuide);
    commands.add("guide.finishGuide", finishGuide);
    commands.add("guide.guideTitleRole", guideTitleRole);
}

} // namespace server
