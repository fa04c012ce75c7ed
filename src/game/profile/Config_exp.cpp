#include "game/profile/Config_exp.h"

#include <fmt/core.h>

#include "shell/GameConfig.h"

namespace Config_exp {

int getRewardExp(int sysID, int level, const std::string& result) {
    const Record& system =
        GameConfig::readTemplate("data.templateData.global.numeric.exp")[std::to_string(sysID)];
    return system[fmt::format("{}{:02}", sysID, level)][result + "Exp"].integer();
}

int getUpgradeExp(int level) {
    return GameConfig::readTemplate("data.templateData.global.numeric.roleExp")[level].integer();
}

} // namespace Config_exp
