#pragma once

#include <memory>
#include <string>

#include "game/cabinet/CueLayer.h"
#include "game/cabinet/Widget_cueProPertyDesc.h"
#include "game/cabinet/cueHints.h"
#include "game/cabinet/cueInfo.h"
#include "game/lobby/Widget_mainMaster.h"
#include "toolkit/effects/ParticleEmitter.h"

// The chosen cue in numbers or in words, with the buttons of one kind of use. What they do is its owner's.
class Layer_cuePropertyPanel : public CueLayer {
public:
    explicit Layer_cuePropertyPanel(gameui::CCSRoot& place);

    enum class Buttons { none, upgrade, buy, show, combine, equip };
    void setButtonType(Buttons type);
    enum class Content { property, desc };
    void setContentType(Content type);
    void setData(Cue::Ptr cue = {}); // without one, the same anew
    void setEquipBtnState(Cue::OwnState state);
    void changeNumeric(const Cue& cue, Done done = {}); // what has changed counts up

    // Light on the buttons that are worth a try.
    void showLvUpTipsAction(bool shown);
    void showAdvanceTipsAction(bool shown);
    void showMixTipsAction();
    void removeLvUpAction() { lvUp_.reset(); }
    void removeAdvanceAction() { advance_.reset(); }
    void hideMixAction() { mix_.reset(); }

    // The landlady comes, says it, and stays.
    void createMaster(const Guide& guide, Done done = {});
    void removeMaster() { master_.reset(); }

    void enter(Done done = {}) { play("cueProperty_desc_out", std::move(done)); }
    void leave(Done done = {}) { play("cueProperty_desc_in", std::move(done)); }

    Event<> evBtnDevelopTapped, evBtnBuyTapped, evBtnShowTapped, evBtnCombineTapped, evBtnEquipTapped;
    Event<> evHoldBegin, evHoldEnd; // of the level-up button
    Event<double> evHolding;        // seconds since it began

private:
    void catchHold();
    void fillContent();

    Buttons buttons_ = Buttons::none;
    Content content_ = Content::property;
    Cue::Ptr cue_;
    Own<Widget_cueProPertyDesc> property_;
    Own<Widget_cueDesc> desc_;
    Own<Widget_mainMaster> master_;
    Own<CueHint> lvUp_, advance_, mix_;
    std::shared_ptr<ParticleEmitter> sparks_;
};
