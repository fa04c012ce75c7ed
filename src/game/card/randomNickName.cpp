#include "game/card/randomNickName.h"

#include "host/Utf8.h"
#include "shell/GameConfig.h"
#include "toolkit/core/algorithm.h"

std::string randomNickName() {
    constexpr size_t longest = 6;
    constexpr int draws = 20; // lists that hold only long pieces must not keep the player waiting
    const auto& rules = GameConfig::readTemplate("data.templateData.global.nickNameRule").items();
    const Record& lists = GameConfig::readTemplate("data.templateData.global.nickNameList");
    if (rules.empty()) return "";
    const Record& rule = randomItem(rules);
    std::u32string name;
    for (int draw = 0; draw < draws; ++draw) {
        std::string pieces;
        for (const Record& key : rule.items())
            if (const auto& list = lists[key.text()].items(); !list.empty())
                pieces += randomItem(list).text();
        name = decodeUtf8(pieces);
        if (name.size() <= longest) break;
    }
    return encodeUtf8(name.substr(0, longest));
}
