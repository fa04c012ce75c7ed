#include "game/ranks/Net_rank.h"

#include <cstdio>

#include "game/profile/UserInfo.h"
#include "host/Device.h"
#include "shell/GameConfig.h"

namespace {

constexpr const char* boards[] = {"Coin", "Lv", "Master", "Cue", "Famous"};

std::string command(const char* what, int type) {
    return std::string("rank.get") + what + boards[type - 1] + "Rank";
}

} // namespace

RankRow::RankRow(const Record& record)
    : index(record["index"].integer(-1)),
      head(record["info"]["head"].text()),
      nickname(record["info"]["nickname"].text()),
      value(record["rankValue"].text("0")),
      change(record["indexChange"].integer()) {}

void Net_rank::getRank(int type) {
    current_ = type;
    const Board& board = boards_[type];
    if (board.rows.size() >= rankCount && device::clock() < board.ends) return evRefresh(type, board.rows);
    fetch(type, 1);
}

// A first page takes the place of the whole board; a short one is followed by another request.
void Net_rank::fetch(int type, int start) {
    auto store = [this, type, start](const Record& err, const Record& reply) {
        if (err) return printError("请求排行榜数据失败!:", err);
        Board& board = boards_[type];
        if (start == 1) board.rows.clear();
        for (const Record& row : reply["rank"].items()) board.rows.emplace_back(row);
        if (!reply["rank"].empty()) board.ends = device::clock() + reply["nextTime"].number();
        evRefresh(type, board.rows);
        if (reply["rank"].empty()) return void(std::puts("排行榜已经到底！！！"));
        const int next = start + static_cast<int>(reply["rank"].size());
        if (type == current_ && next < rankCount) fetch(type, next);
    };
    sendRequest(store, command("", type), Record::table({{"start", start}, {"count", rankCount}}));
}

void Net_rank::getSelfRank(int type) {
    auto tell = [this, type](const Record& err, const Record& reply) {
        if (err) return;
        RankRow own(reply["rankData"]);
        own.head = the<UserInfo>().getHeadID();
        own.nickname = the<UserInfo>().getNickname();
        evSelfRank(type, own);
    };
    sendRequest(tell, command("User", type));
}

std::vector<RankType> Config_rank::getRankTypeData() {
    const Record& forms = GameConfig::readTemplate("data.templateData.global.idIndex.rankForm");
    std::vector<RankType> types;
    for (const std::string& id : readIdList("data.templateData.global.idIndex.rank")) {
        const Record& look = GameConfig::readTemplateByID(id)["textureData"];
        const Record& form = forms[static_cast<int>(types.size()) + 1];
        types.push_back({TextureRecord(look["icon"]), TextureRecord(look["name"]), form["title"].text(),
                         form["icon"].text()});
    }
    return types;
}
