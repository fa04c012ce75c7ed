#pragma once

#include <string>

#include "game/shop/Config_shop.h"
#include "shell/GameWidget.h"

// What stands in the lists of the shop.
class ShopCell : public GameWidget {
public:
    using GameWidget::GameWidget;
    virtual void setHavedBuy() {}
    Event<> evBuy;

protected:
    void showPrice(const std::string& kind, const Price& price); // kind: as the layout's names have it
};

class Widget_shopMonthCard : public ShopCell {
public:
    Widget_shopMonthCard(RtAgent& owner, UIBase& father, const ShopItem& item);
};

class Widget_shopGoods : public ShopCell {
public:
    enum class Kind { mid, small };
    Widget_shopGoods(RtAgent& owner, UIBase& father, const ShopItem& item, Kind kind);
    void setHavedBuy() override;

private:
    const std::string kind_; // as the layout's names have it
};

class Widget_shopTalkPack : public ShopCell {
public:
    Widget_shopTalkPack(RtAgent& owner, UIBase& father, const ShopItem& item);
    void setHavedBuy() override;

private:
    void preview(const std::string& talkPack);
    size_t line_ = 1; // heard last
};
