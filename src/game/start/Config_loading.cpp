#include "game/start/Config_loading.h"

#include <stdexcept>

#include "game/profile/Templates.h"

namespace Config_loading {

std::vector<const Record*> getLoadingList(const std::string& moudle) {
    const Record& names = GameConfig::readTemplate("data.programData.general.loadingList")[moudle];
    if (!names) throw std::logic_error("not in the loading list: " + moudle);
    std::vector<const Record*> templates;
    for (const Record& name : names.items())
        templates.push_back(&GameConfig::readTemplate("data.templateData.loading." + name.text()));
    return templates;
}

Tips getTipsList() {
    const Record& tips = GameConfig::readTemplate("data.templateData.global.loadingTips.loadingTips");
    return {textList(tips["desc"]), tips["delayTime"].number(4)};
}

} // namespace Config_loading
