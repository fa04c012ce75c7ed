#include "server/Commands.h"
#include "server/GameServer.h"

namespace server {

void addShopRows(Commands& commands) {
    commands.add("shop.buyShopID", [](Player& player, const Record& args) {
        constexpr int notForSale = 160202;
        for (auto& sell : player.server.commands.sellers())
            if (std::optional<Record> reply = sell(player, args)) return *reply;
        return refuse(notForSale);
    });
}

} // namespace server
