#include "game/profile/Config_exp.h"

#include "session/experience.h"
#include "shell/GameConfig.h"

namespace Config_exp {

int getRewardExp(int sysID, int level, const std::string& result) {
    const Record& systems = GameConfig::readTemplate("data.templateData.global.numeric.exp");
    return experience::rewardOf(systems, sysID, level, result);
}

int getUpgradeExp(int level) {
    return GameConfig::readTemplate("data.templateData.global.numeric.roleExp")[level].integer();
}

} // namespace Config_exp
