#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"

// What gems are exchanged for. Its price rises with each exchange of a day, up to the last one listed.
struct ExchangeData {
    static constexpr const char* path = "data.templateData.recharge.recharge_";
    static constexpr const char *chips = "16303001", *tickets = "16304001";
    explicit ExchangeData(const Record& record);

    double priceAfter(int times) const; // of the next exchange, after so many today

    std::string id;
    std::vector<double> price;
    double num = 0; // what one exchange gives
    Record tips;    // its text takes the amount gained
};

struct GemPack {
    static constexpr const char* path = "data.templateData.recharge.recharge_";
    explicit GemPack(const Record& record);

    std::string id, name, desc;
    double num = 0, price = 0;
    Record tips;
    TextureRecord iconBg, icon;
};

struct VipPrivilege {
    std::string name, desc;
    TextureRecord icon;
};

namespace Config_recharge {
std::vector<std::string> getBuyDiamondIDList();
std::vector<VipPrivilege> getVipDescs();
} // namespace Config_recharge
