#pragma once

#include "shell/GameNet.h"

// The requests of the exchange. Callbacks get the error first and then the reply's `data`.
class Net_recharge : public GameNet {
public:
    void exchange(const std::string& rechargeID, Answer callback) {
        ask("recharge.exchange", rechargeID, std::move(callback));
    }
    void recharge(const std::string& rechargeID, Answer callback) {
        ask("recharge.recharge", rechargeID, std::move(callback));
    }

private:
    void ask(const char* cmd, const std::string& rechargeID, Answer callback) {
        sendRequest(withData(std::move(callback)), cmd, Record::table({{"rechargeID", rechargeID}}));
    }
};
