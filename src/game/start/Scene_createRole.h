#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/cabinet/CueShow.h"
#include "game/cabinet/EquipBtn.h"
#include "game/cabinet/PartInfo.h"
#include "game/cabinet/Widget_cueProPertyDesc.h"
#include "game/cabinet/cueInfo.h"
#include "shell/GameScene.h"
#include "shell/InputLock.h"
#include "shell/TestCircleList.h"
#include "toolkit/core/async.h"
#include "toolkit/gameui/SwitchGroup.h"

// The card of a city, which stands for its voice.
class Citys : public GameWidget {
public:
    Citys(RtAgent& owner, UIBase& father, const std::string& cityID);
};

// Where a new player chooses in three steps: a voice, a cue, and a look at its parts. It tells what the
// player does, and shows what it is told.
class Scene_createRole : public GameScene {
public:
    using Done = std::function<void()>;
    Scene_createRole();

    void initCitys();
    int getCurCity() const { return wheel_->getSelected(); } // a card's number, from 1
    void initCues(Cue::Ptr cue);
    void initEquipBtn();

    void changeStep(int from, int to, Done done = {});
    void stepBtnShowOrHide(int step);
    void changeCue(Cue::Ptr cue, Done done = {});
    void changeDotPos(int difference);

    Event<> evLast, evNext, evNextCue, evLastCue, evEnter;
    Event<const std::string&> evTalkPack, evTalk; // a talk pack: chosen; to be heard
    Event<const Equip&> evSeeEquip;

private:
    void listen();
    void catchSwipes();
    void showPack(int card);
    void changeCityDot(int card);
    void fillCue();
    void selectPart(int slot);
    std::vector<async::Task> partsOf(int from, int to);

    std::vector<std::string> packs_;
    std::vector<Own<Citys>> citys_;
    Own<TestCircleList> wheel_;
    Timer cityDot_;

    Cue::Ptr cue_;
    Own<CueShow> cueShow_;
    Own<Widget_cueDesc> desc_, secondDesc_;
    Own<Widget_cueProPertyDesc> property_;
    std::vector<std::shared_ptr<DisplayNode>> logos_;
    ui::FreePress swipe_;
    double swipeStart_ = 0;
    int step_ = 1;
    InputLock stepLock_, dotLock_;
    bool changing_ = false; // a step or a cue; the lock of the input doesn't hold swipes

    std::vector<Own<EquipBtn>> equipBtns_;
    std::unique_ptr<SwitchGroup> slots_;
    int curEquip_ = 1; // 0 on the way into the last step

    PartInfo part_; // of the chosen slot

    Own<GameAction> steps_;
};
