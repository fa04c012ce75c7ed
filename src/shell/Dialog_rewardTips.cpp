#include "shell/Dialog_rewardTips.h"

#include <algorithm>

namespace {

Record compose(const Record& reward) {
    if (reward.has("basicData")) {
        const std::string bought =
            reward["goodsData"]["num"].text() + " " + reward["basicData"]["name"].text();
        return Record::list({"购买成功，您已获得\n" + bought, 240, 80});
    }
    std::string text = "兑换成功";
    for (const Record& item : reward.items()) {
        const Record& tips = item["basicData"]["tips"]; // a VIP card has a sentence, the others a sized text
        text += "\n" + fill(tips.isText() ? tips.text() : tips[1].text(), {item["serverData"]["num"]});
    }
    const int rows = std::max(1, static_cast<int>(reward.size()));
    return Record::list({text, 300, 60 + 20 * rows});
}

} // namespace

Dialog_rewardTips::Dialog_rewardTips(const Record& reward) : Dialog_pushTips(compose(reward), 0) {}
