#include "shell/Config_dialog.h"

#include <stdexcept>

#include "shell/GameConfig.h"

namespace Config_dialog {

Record getPushTipsData(const std::string& id, const std::vector<Record>& arguments) {
    Record tips = GameConfig::readTemplate("data.templateData.global.pushTips.pushTips")["pushTips"][id];
    if (!tips) throw std::logic_error("no toast " + id);
    if (!arguments.empty()) tips.set(1, fill(tips[1].text(), arguments));
    return tips;
}

const Record& getErrTipsData(const std::string& errorCode) {
    return GameConfig::readTemplate("data.templateData.global.pushTips.serverErrorCodeTips")[errorCode];
}

const Record& getFrameDialogData(const std::string& id) {
    return GameConfig::readTemplate("data.templateData.global.frameIcon.frameIcon_" + id);
}

const Record& getContentIdx() {
    return GameConfig::readTemplate("data.templateData.global.keyIndex.contentIndex");
}

const Record& getTitleNameText(const std::string& titleId) {
    return GameConfig::readTemplate("data.templateData.global.titleRule")["titleRule"][titleId];
}

} // namespace Config_dialog
