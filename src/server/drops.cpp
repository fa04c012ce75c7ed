#include "server/drops.h"

#include <algorithm>
#include <random>
#include <stdexcept>
#include <vector>

#include "server/GameServer.h"
#include "session/FamousScore.h"

namespace server {

const Record& draw(GameServer& server, const Record& rows) {
    std::vector<double> chances;
    for (const Record& row : rows.items()) chances.push_back(row[2].number());
    return rows[std::discrete_distribution<int>(chances.begin(), chances.end())(server.random) + 1][1];
}

Record rollDrop(GameServer& server, const std::string& dropID) {
    const Record& drop = server.readTemplate("data.templateData.dropTable.dropTable_" + dropID);
    const Record& grant = drop["dropData"];
    const std::string type = drop["basicData"]["indexType"].text();
    if (type.empty()) throw std::runtime_error("no such drop: " + dropID);
    std::string item = dropID;
    double num = 1;
    if (type == "equip")
        item = draw(server, grant["item"]).text();
    else if (type == "vipExperience")
        num = grant["lastingDay"].number();
    else
        num = draw(server, grant["num"]).number();
    return Record::table({{"itemID", item},
                          {"num", num},
                          {"id", dropID},
                          {"isCurrency", grant["isCurrency"]},
                          {"type", type}});
}

Record rollReward(GameServer& server, const std::string& rewardID) {
    Record rows = Record::list();
    for (const Record& row :
         server.readTemplate("data.templateData.reward.reward_" + rewardID)["rewardData"].items())
        rows.append(rollDrop(server, row[1].text()));
    return rows;
}

Record rollRewards(GameServer& server, const Record& list) {
    Record rows = Record::list();
    for (const Record& reward : list.items()) {
        const Record more = rollReward(server, reward["rewardId"].text());
        for (const Record& row : more.items()) rows.append(row);
    }
    return rows;
}

void grant(Player& player, const Record& row) {
    const std::string type = row["type"].text();
    const double num = row["num"].number();
    if (type == "equip") {
        Record& parts = player.record.at("ownedEquips");
        const std::string item = row["itemID"].text();
        parts.set(item, parts[item].number() + 1);
    } else if (type == "vipExperience") {
        player.addVipDays(static_cast<int>(num));
    } else if (type == "exp") {
        player.gainExp(num);
    } else if (type == "fLife") {
        Record& famous = player.record.at("famous");
        famous.set("life", std::min<double>(FamousScore::mostLives, famous["life"].number() + num));
    } else {
        player.gain(type, num);
    }
}

Record grantAll(Player& player, Record rows) {
    for (const Record& row : rows.items()) grant(player, row);
    return rows;
}

} // namespace server
