#include "game/ladder/Net_ladder.h"

#include <utility>

#include "host/App.h"
#include "session/Cache.h"
#include "toolkit/core/algorithm.h"

namespace {
constexpr const char* unopenedFile = "ladderSettlement";
}

void Net_ladder::getLadderInfo(Answer callback) {
    known_ = false; // whoever comes to the ladder's screen before the answer waits there for it
    auto keep = [this](const Record& data) {
        info_ = LadderInfo(data["ladder"], data["nickname"].text());
        known_ = true;
    };
    sendRequest(withData(std::move(callback), keep), "ladder.getLadderInfo", Record::table());
}

void Net_ladder::getLadderRank(Answer callback) {
    if (info_.lv > 0) {
        if (callback) callback({}, {});
        return;
    }
    auto keep = [this](const Record& data) { info_.rank = data["rank"].integer(); };
    sendRequest(withData(std::move(callback), keep), "ladder.ladderMasterRank");
}

void Net_ladder::getLadderMonthReward(Answer callback) {
    auto keep = [this](const Record& data) {
        the<Cache>().saveData(unopenedFile,
                              Record::table({{"before", info_.record()}, {"reward", data["reward"]}}));
        info_ = LadderInfo(data["ladder"], info_.name);
    };
    sendRequest(withData(std::move(callback), keep), "ladder.getLadderMonthReward");
}

Record Net_ladder::getUnopened() const {
    return the<Cache>().getData(unopenedFile);
}

void Net_ladder::boxOpened() {
    the<Cache>().saveData(unopenedFile, Record::table());
}

void Net_ladder::apply(Record args, Answer callback) {
    sendRequest(std::move(callback), "play.applyLadder", std::move(args));
}

void Net_ladder::cancelApply(Answer callback) {
    sendRequest(std::move(callback), "play.cancelApply", Record::table());
}

void Net_ladder::getLadderCountOL(std::function<void(int)> callback) {
    callback(static_cast<int>(randomf(500, 1001)));
}

double Net_ladder::getWinRate() const {
    const int games = info_.winNum + info_.loseNum;
    return games ? static_cast<double>(info_.winNum) / games : 0;
}
