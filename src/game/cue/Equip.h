#pragma once

#include <string>
#include <vector>

#include "game/profile/Templates.h"
#include "session/cueFigures.h"

// A part of a cue. The parts of one slot form a chain, one for each quality.
class Equip {
public:
    static constexpr const char* path = "data.templateData.equip.equip_";
    explicit Equip(const Record& record);
    static const Equip& getEquipByID(const std::string& id); // the same object every time

    std::string id, name, desc;
    Record tips;          // text, width and height of the push tip
    int quality = 0;      // 1 to 5
    int position = 0;     // the slot: 1 butt cap, 2 butt, 3 joint, 4 shaft, 5 ferrule, 6 tip
    PartFigures property; // what it adds to its cue, in the order to show
    TextureRecord iconBg, icon, nCue, sCue, battle;

    double bonus(Stat stat) const { return ::bonus(property, stat); }
    // The part that many qualities further on; empty past the last.
    std::string getUpgradeID(int steps = 1) const;
    std::shared_ptr<Picture> createIconWithBg(DisplayNode& node, RtAgent& agent) const;
};
