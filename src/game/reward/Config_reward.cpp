#include "game/reward/Config_reward.h"

#include "game/cue/Net_equip.h"
#include "game/profile/UserInfo.h"
#include "host/App.h"
#include "shell/Dialog_rewardTips.h"
#include "shell/GameConfig.h"
#include "shell/standing.h"

Reward::Reward(const Record& row, const Record& item)
    : itemID(row["itemID"].text()),
      dropID(row["id"].text()),
      type(row["type"].text()),
      num(row["num"].number()),
      isCurrency(row["isCurrency"].flag()),
      name(item["basicData"]["name"].text()),
      icon(item["textureData"]["icon"]),
      iconBg(item["textureData"]["iconBg"]) {
    const Record& tip = item["basicData"]["tips"]; // a VIP card has a sentence, the others a sized text
    tips = fill(tip.isText() ? tip.text() : tip[1].text(), {num});
}

namespace Config_reward {

std::vector<Reward> getRewardList(const Record& rows) {
    std::vector<Reward> rewards;
    for (const Record& row : rows.items())
        rewards.emplace_back(row, GameConfig::readTemplateByID(row["itemID"].text()));
    return rewards;
}

void updateReward(const std::vector<Reward>& rewards) {
    UserInfo& player = the<UserInfo>();
    for (const Reward& reward : rewards) {
        if (reward.type == "gem" || reward.type == "chip" || reward.type == "ticket" ||
            reward.type == "piece") {
            player.testAddCurrency(reward.type, reward.num);
        } else if (reward.type == "vipExperience") {
            player.setVipState(true);
            player.addVipDay(reward.num);
        } else if (reward.type == "equip") {
            the<Net_equip>().obtainsEquip(reward.itemID); // one, whatever `num` says
        }
    }
}

void showRewardTips(const std::vector<Reward>& rewards, const std::string& headline) {
    std::vector<std::string> tips;
    for (const Reward& reward : rewards) // the tips of a part describe it at length
        tips.push_back(reward.type == "equip" ? reward.name : reward.tips);
    stand<Dialog_rewardTips>(tips, headline);
}

} // namespace Config_reward
