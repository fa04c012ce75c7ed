#pragma once

#include <memory>

#include "game/ladder/Widget_ladderMatching.h"
#include "game/ladder/Widget_ladderSlt.h"
#include "game/ready/Scene_ready.h"
#include "game/ready/Widget_itemTips.h"
#include "game/ready/Widget_readyStart.h"
#include "game/ready/slides.h"

// The ladder's ready screen: the player's rung, the record of the week and its box, and the search for an
// opponent.
class Scene_ladderReady : public Scene_ready {
public:
    Scene_ladderReady();

    Own<Widget_readyStart> startWidget;
    Own<Widget_ladderSlt> sltWidget;
    Own<Widget_ladderMatching> pMatchWidget, eMatchWidget; // the player, the opponent

    Event<> evCancel;

    void setSurface(const LadderInfo& info);
    void setDesc(const std::string& text);
    void toMatching();
    void toReady();
    void infoOrDescShow(bool desc);
    void hideCancelBt() { symbols["btn_matching_cancel"].hide(); }
    void matchChipsStart() { matchAction_->chipsStart(); }

private:
    void showTips(bool on);

    Own<Action_generalMatch> matchAction_;
    Own<Action_generalTitle> titleAction_;
    Own<Action_generalCitySelect> bandAction_;
    Own<GameAction> readyAction_;
    Own<GameWidget> band_;
    std::shared_ptr<Picture> box_;
    Own<Widget_itemTips> tips_;
    const LadderLevel* level_ = nullptr;
    std::string countFormat_;
};
