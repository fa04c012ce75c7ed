#include "server/drops.h"

#include <random>
#include <stdexcept>
#include <vector>

#include "server/GameServer.h"

namespace server {

namespace {

// Of rows {what, probability}.
const Record& draw(const Record& rows) {
    std::vector<double> chances;
    for (const Record& row : rows.items()) chances.push_back(row[2].number());
    std::random_device random;
    return rows[std::discrete_distribution<int>(chances.begin(), chances.end())(random) + 1][1];
}

} // namespace

Record grantDrop(Player& player, const std::string& dropID) {
    const Record& drop = player.server.readTemplate("data.templateData.dropTable.dropTable_" + dropID);
    const Record& grant = drop["dropData"];
    const std::string type = drop["basicData"]["indexType"].text();
    std::string item = dropID;
    double num = 1;
    if (type == "equip") {
        item = draw(grant["item"]).text();
        Record& parts = player.record.at("ownedEquips");
        parts.set(item, parts[item].number() + 1);
    } else if (type == "vipExperience") {
        num = grant["lastingDay"].number();
        player.addVipDays(static_cast<int>(num));
    } else if (type == "gem" || type == "chip" || type == "ticket" || type == "piece" || type == "coin") {
        num = draw(grant["num"]).number();
        player.gain(type, num);
    } else {
        throw std::runtime_error("no such drop: " + dropID);
    }
    return Record::table({{"itemID", item},
                          {"num", num},
                          {"id", dropID},
                          {"isCurrency", grant["isCurrency"]},
                          {"type", type}});
}

} // namespace server
