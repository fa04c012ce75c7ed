#pragma once

#include <map>
#include <string>

#include "game/cue/Cue.h"
#include "shell/GameNet.h"

// The cues that the player owns: `the<Net_cue>()`.
class Net_cue : public GameNet {
public:
    // Owned cues become new objects; a screen that keeps an older one keeps its values.
    void updateCueList(Answer callback = {});
    void forgetOwned() { owned_.clear(); }
    Cue::Ptr getCueByID(const std::string& cueID) const; // the player's own, else a fresh one
    bool isOwnedByID(const std::string& cueID) const { return owned_.contains(cueID); }

    // Fits the part into the slot and takes it from the owned ones; the replaced part is not given back.
    void wearEquip(int slot, const std::string& cueID, const std::string& equipID, Answer callback = {});
    void cueLevelUp(const std::string& cueID, double exp, Answer callback = {});
    void advance(const std::string& cueID, Answer callback = {});
    // The caller fetches the list again. Error 1: this cue is not for sale.
    void buyCue(const std::string& cueID, Answer callback = {});

    // Looks what the cue cabinet has to offer for the current cue, and tells it when there is something.
    void checkCueBoxState();
    // The guide that the cabinet should run now; empty when none.
    std::string checkIsHaveCueGuide() const;

    Event<const std::string&> evCueBoxNewState; // a guide id or a talk id

private:
    Cue::Ptr current() const;
    std::map<std::string, Cue::Ptr> owned_;
};
