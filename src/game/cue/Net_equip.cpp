#include "game/cue/Net_equip.h"

#include <algorithm>
#include <utility>

void Net_equip::updateEquipList(Answer callback) {
    sendRequest(
        [this, callback = std::move(callback)](Record err, const Record& reply) {
            const Record& owned = reply["data"]["ownedEquips"];
            if (!err && !owned.isTable()) err = "ownedEquips missing";
            if (!err) take(owned); // parts that it leaves out keep their count
            if (callback) callback(err, reply);
        },
        "equip.getOwnedEquips");
}

void Net_equip::refreshEquipList(const Record& data) {
    if (!data["ownedEquips"].isTable()) return;
    owned_.clear();
    take(data["ownedEquips"]);
    evNewEquip.dispatch("");
}

void Net_equip::take(const Record& counts) {
    for (auto& field : counts.fields()) owned_[field.name()] = std::max(0, field.value.integer());
}

void Net_equip::obtainsEquip(const std::string& equipID) {
    ++owned_[equipID];
    evNewEquip.dispatch(equipID);
}

void Net_equip::costEquip(const std::string& equipID) {
    if (auto found = owned_.find(equipID); found != owned_.end() && found->second > 0) --found->second;
}

int Net_equip::getCountByID(const std::string& equipID) const {
    auto found = owned_.find(equipID);
    return found == owned_.end() ? 0 : found->second;
}
