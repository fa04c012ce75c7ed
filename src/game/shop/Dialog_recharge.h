#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/shop/rechargeCells.h"
#include "shell/GameDialog.h"
#include "toolkit/gameui/SwitchGroup.h"

// Exchanges gems for chips and tickets, and tells what a VIP enjoys. Nobody holds it:
//     stand<Dialog_recharge>(Dialog_recharge::Tab::exchange);
class Dialog_recharge : public GameDialog {
public:
    enum class Tab { exchange = 1, gems, vip };
    explicit Dialog_recharge(Tab tab);
    void remove() override;

private:
    struct Exchange;
    using ExchangePtr = std::shared_ptr<Exchange>;

    void build();
    void fetchTimes(); // of today's exchanges: each costs more
    void showTimes();
    void showVip();
    void select(Tab tab);
    void exchange(bool chips);
    void exchanged(const ExchangePtr& done);
    void buyGems(const GemPack& pack);

    std::optional<SwitchGroup> tabs_;
    Own<GameAction> vipLogo_;
    std::optional<bool> vip_; // as the logo shows it
    Own<Widget_rechargeChip> chip_;
    Own<Widget_rechargeTicket> ticket_;
    std::vector<Own<Widget_rechargeDiamond>> packs_;
    std::optional<VipList> privileges_;
    std::string remainFormat_;
    ExchangePtr pending_; // paid for, while the way it comes is shown
    InputLock coming_;    // from the tap until it has been shown
};
