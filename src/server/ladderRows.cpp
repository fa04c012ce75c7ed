#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

void addLadderRows(Commands& commands) {
    commands.newcomer([](Record& player) {
        if (!player.has("ladder")) player.set("ladder", Record::table({{"lv", 15}}));
    });
    commands.add("ladder.getLadderInfo", [](Player& player, const Record&) {
        Record ladder;
        for (const char* key : {"lv", "star", "starNum", "winNum", "loseNum", "totalWinNum", "count"})
            ladder.set(key, player.record["ladder"][key].number());
        return data(Record::table({{"nickname", player.record["nickname"]}, {"ladder", ladder}}));
    });
}

} // namespace server
