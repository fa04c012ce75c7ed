#include "game/reward/Config_reward.h"

#include <string>

#include "game/cue/Net_equip.h"
#include "game/profile/UserInfo.h"
#include "host/App.h"
#include "shell/GameConfig.h"

namespace Config_reward {

Record getRewardList(const Record& rows) {
    Record rewards = Record::list();
    for (const Record& row : rows.items()) {
        Record reward = GameConfig::readTemplateByID(row["itemID"].text());
        reward.set("serverData", Record::table({{"num", row["num"].number()},
                                                {"itemID", row["itemID"].text()},
                                                {"dropID", row["id"].text()},
                                                {"isCurrency", row["isCurrency"].flag()},
                                                {"type", row["type"].text()}}));
        rewards.append(std::move(reward));
    }
    return rewards;
}

void updateReward(const Record& rewards) {
    UserInfo& player = the<UserInfo>();
    for (const Record& reward : rewards.items()) {
        const Record& grant = reward["serverData"];
        const std::string type = grant["type"].text();
        if (type == "gem" || type == "chip" || type == "ticket" || type == "piece") {
            player.testAddCurrency(type, grant["num"].number());
        } else if (type == "vipExperience") {
            player.setVipState(true);
            player.addVipDay(grant["num"].number());
        } else if (type == "equip") {
            the<Net_equip>().obtainsEquip(grant["itemID"].text()); // one, whatever `num` says
        }
    }
}

} // namespace Config_reward
