#pragma once

#include <string>

#include "shell/GameNet.h"

// The requests of the shop. Callbacks get the error first and then the reply's `data`.
class Net_shop : public GameNet {
public:
    void getHotSaleIDList(Answer callback) { ask("shop.hotSaleShopID", std::move(callback)); }
    void getTimeLimitIDList(Answer callback) { ask("shop.timeLimitShopList", std::move(callback)); }
    void refreshTimes(Answer callback) { ask("shop.resetTimeLimitShopList", std::move(callback)); }

    void buyGoods(const std::string& shopId, Answer callback) {
        ask("shop.buyShopID", std::move(callback), Record::table({{"shopId", shopId}}));
    }
    // One of the limited goods, by its place from 1.
    void buyLimitGoods(const std::string& shopId, int index, Answer callback) {
        ask("shop.buyShopID", std::move(callback),
            Record::table({{"shopId", shopId}, {"flag", 3}, {"index", index}}));
    }

private:
    void ask(const char* cmd, Answer callback, Record args = {}) {
        sendRequest(withData(std::move(callback)), cmd, std::move(args));
    }
};
