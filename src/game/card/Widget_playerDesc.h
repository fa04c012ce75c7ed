#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/card/Action_titleName.h"
#include "game/card/playerCells.h"
#include "game/card/playerStat.h"
#include "shell/InputLock.h"

// The body of a player's card: three panels, of which one shows.
class Widget_playerDesc : public GameWidget {
public:
    Widget_playerDesc(RtAgent& owner, UIBase& father);

    void initBaseInfo(const PlayerStat& stat);
    void initPlayerPower(const Powers& powers);
    void setPlayerPower(const Powers& from, const Powers& to);
    void initVerticalBar(int times);
    void setVerticalBar(double from, double to, std::function<void()> done = {});
    void initTitleName(const TitleIds& title);
    void titleNameChange(const TitleIds& title) { title_->titleNameChange(title); }
    void initPlayerHead(const std::vector<const HeadData*>& heads);
    void initPlayerRing(const Net_master::Rings& owned, bool isPlayer);
    void initPlayerCup(int places);

    enum class Panel { info, head, honor };
    // Goes to it, or from it back to the figures.
    void changeDescInfo(Panel panel);
    Panel panel() const { return panel_; }

    Event<const std::string&> evChangeHead;

private:
    Panel panel_ = Panel::info;
    Own<GameAction> slide_;
    InputLock lock_;
    std::vector<Own<Widget_playerInfoPower>> powers_;
    std::vector<Own<Widget_playerHead>> heads_;
    std::vector<Own<Widget_playerRing>> rings_;
    std::vector<Own<Widget_playerCup>> cups_;
    Own<Widget_playerInfoVerticalBar> games_;
    Own<Action_titleName> title_;
};
