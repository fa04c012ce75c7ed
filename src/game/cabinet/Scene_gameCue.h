#pragma once

#include <memory>
#include <string>

#include "game/cabinet/CueGuide.h"
#include "game/cabinet/Layer_cueList.h"
#include "game/cabinet/Layer_cuePropertyPanel.h"
#include "game/cabinet/Layer_cueSystem.h"
#include "game/card/Logic_generalTitle.h"
#include "shell/Dialog_frameIcon.h"
#include "shell/GameScene.h"
#include "shell/InputLock.h"

// The cue cabinet. Its layers show and tell; here is decided: to look through the cues, to use, buy and level
// one, and in the view of its parts to fit better ones and to advance it.
class Scene_gameCue : public GameScene {
public:
    using Done = std::function<void()>;
    Scene_gameCue();
    void remove() override;

    void enterList(Done done = {});
    void enterSystem();
    void leave(Done done = {}); // the list or the parts, whichever is there

    Event<> evBackToMain;
    Event<const std::string&> evGoToGetEquip; // "market", or the module where parts are won

private:
    using Buttons = Layer_cuePropertyPanel::Buttons;

    void makeList();
    void makePanel(Buttons buttons);
    void back();

    void chooseCue(const Cue::Ptr& cue);
    void showHints();
    void useCue(const Cue::Ptr& cue);
    void buyCue();
    void refreshCues(); // as the server has them
    void showOwnedCues();
    void askForSystem();

    // While the level-up button is held, all counts here alone; the server hears the sum when it ends.
    void beginHold();
    void hold(double time);
    void endHold();
    void bookHold();
    void startEffects();
    void stopEffects(int refusal = 0);
    void charge(double cost);

    void changeEquip(int slot);
    void wearEquip(int slot, const std::string& partID);
    void advance();

    Own<GameAction> edge_;
    Own<Logic_generalTitle> title_;
    std::shared_ptr<ParticleEmitter> chipPtc_;
    Own<Layer_cueList> list_;
    Own<Layer_cuePropertyPanel> panel_;
    Own<Layer_cueSystem> system_;
    Own<Dialog_frameIcon> confirm_;
    CueGuide guide_;
    Cue::Ptr cue_;       // the chosen one
    bool stale_ = false; // bought, but not fetched yet
    InputLock lock_;     // while layers come and go

    struct Hold {
        int lv = 0; // of the cue when it began
        double exp = 0;
        double paid = 0;
        int levels = 0; // gained by the last change
        bool effects = false, stopped = false;
    } hold_;
};
