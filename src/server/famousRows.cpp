#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

void addFamousRows(Commands& commands) {
    commands.newcomer([](Record& player) {
        if (!player.has("famous"))
            player.set("famous",
                       Record::table({{"lastCity", "10901017"}, {"life", 10}, {"resetFamousGameChance", 1}}));
    });
    commands.add("famous.getLevelProgress", [](Player& player, const Record&) {
        return data(Record::table({{"famousLevelProgress", player.record["famous"]}}));
    });
    commands.add("reward.getFamousBoxProgress", [](Player& player, const Record&) {
        const Record& boxes = player.record["famousBoxes"]; // the opened ones
        return data(boxes.isTable() ? boxes : Record::table());
    });
}

} // namespace server
