#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/ranks/Net_rank.h"
#include "host/Pictures.h"
#include "shell/GameDialog.h"
#include "shell/GameWidget.h"
#include "toolkit/gameui/SwitchGroup.h"

// A place on a leaderboard, which changes hands.
class Widget_rankInfo : public GameWidget {
public:
    Widget_rankInfo(RtAgent& owner, UIBase& father, int place);
    void setInfo(const RankRow& row, const RankType& type);
    void clear(); // nobody has this place

private:
    void showPlace(int place);
    std::shared_ptr<Sprite> medal_;
    std::shared_ptr<Picture> head_;
};

// The tab of a board.
class Widget_rankType : public GameWidget {
public:
    Widget_rankType(RtAgent& owner, UIBase& father, const RankType& type);
    gameui::Toggle& getSwitch() const { return symbols.toggle("ckb_rankList"); }
};

// The leaderboards.
class Dialog_rank : public GameDialog {
public:
    Dialog_rank();

private:
    void choose(int type);
    void showBoard(const std::vector<RankRow>& rows);
    void showOwn(const RankRow& own);

    const std::vector<RankType> types_;
    std::vector<Own<Widget_rankInfo>> rows_;
    std::vector<Own<Widget_rankType>> tabs_;
    std::optional<SwitchGroup> group_;
    int type_ = 1;
};
