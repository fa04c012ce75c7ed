#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/shop/Config_recharge.h"
#include "shell/GameAction.h"
#include "shell/GameWidget.h"
#include "shell/InputLock.h"
#include "toolkit/effects/ParticleEmitter.h"
#include "toolkit/gameui/WaterflowLayoutPanel.h"

// What the exchange is made of.

// A plate that rolls through the multipliers of an exchange and stops at the drawn one.
class Action_chipCri : public GameAction {
public:
    explicit Action_chipCri(UIBase& father);
    void randomCri(int crit, std::function<void()> done);

private:
    void showPlate(int crit);
    void roll(size_t step, int crit, std::function<void()> done);
    std::vector<std::shared_ptr<Picture>> plates_;
};

class Widget_rechargeChip : public GameWidget {
public:
    Widget_rechargeChip(RtAgent& owner, UIBase& father, const ExchangeData& data);

    void setCostAndGetInfo(int times);                      // exchanges of today
    void setHistoryBuyInfo(double price = 0, int crit = 0); // of the last exchange, if there was one
    // Rolls, and lets chips rain. Calls back when both have been seen.
    void buyChipsAction(int crit, std::function<void()> done);

    Event<> evBuyChip;

private:
    const ExchangeData& data_;
    const std::string format_;
    Own<Action_chipCri> crit_;
    std::shared_ptr<ParticleEmitter> rain_;
};

class Widget_rechargeTicket : public GameWidget {
public:
    Widget_rechargeTicket(RtAgent& owner, UIBase& father, const ExchangeData& data);

    void setBuyAndGetInfo(int times);
    void showTicket(std::function<void()> done) {
        tickets_->play("act_rechargeTicket_open", std::move(done));
    }

    Event<> evBuyTicket;

private:
    const ExchangeData& data_;
    const std::string format_;
    Own<GameAction> tickets_;
};

class Widget_rechargeDiamond : public GameWidget {
public:
    Widget_rechargeDiamond(RtAgent& owner, UIBase& father, const GemPack& pack);
    Event<> evRechargeGem;
};

// Something that a VIP enjoys: a title, and a text that slides out from below it.
class Widget_rechargeVip : public GameWidget {
public:
    Widget_rechargeVip(RtAgent& owner, UIBase& father, const VipPrivilege& privilege);
    void showState(bool open); // the text is moved by the list

    Event<bool> evOpen; // the player wants to
};

// The privileges, one below the other. One at most is open.
class VipList {
public:
    VipList(RtAgent& owner, gameui::WaterflowLayoutPanel& list);

private:
    void turn(size_t item, bool open);
    void slide(size_t item, bool open, std::function<void()> done);

    RtAgent& agent_;
    gameui::WaterflowLayoutPanel& list_;
    std::vector<Own<Widget_rechargeVip>> items_;
    std::optional<size_t> open_;
    InputLock lock_; // while one slides
};
