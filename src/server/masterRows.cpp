#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

void addMasterRows(Commands& commands) {
    commands.newcomer([](Record& player) {
        if (player.has("masterLevelProgress")) return;
        for (int city = 1; city <= 3; ++city)
            player.at("masterLevelProgress").set(city, Record::list()); // the levels passed
    });
    commands.add("master.getLevelProgress", [](Player& player, const Record&) {
        Record progress;
        for (const char* key : {"masterLevelProgress", "masterRing", "masterRingCanReceive"})
            progress.set(key, player.record[key]);
        return data(progress);
    });
    commands.add("master.getOwnedMasterVideo", [](Player& player, const Record&) {
        return data(Record::table({{"ownedMasterVideo", player.record["ownedMasterVideo"]}}));
    });
}

} // namespace server
