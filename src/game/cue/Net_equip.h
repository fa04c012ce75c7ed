#pragma once

#include <map>
#include <string>

#include "game/cue/Equip.h"
#include "shell/GameNet.h"

// The cue parts that the player owns and has not fitted: `the<Net_equip>()`.
class Net_equip : public GameNet {
public:
    void updateEquipList(Answer callback = {});
    // After a purchase: what the reply lists is all there is.
    void refreshEquipList(const Record& data);
    void obtainsEquip(const std::string& equipID);
    void costEquip(const std::string& equipID);
    int getCountByID(const std::string& equipID) const;

    Event<const std::string&> evNewEquip; // the part gained; empty when the whole list is new

private:
    void take(const Record& counts);

    std::map<std::string, int> owned_;
};
