#pragma once

#include <array>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/cue/Equip.h"
#include "game/profile/Templates.h"
#include "host/Event.h"
#include "session/cueFigures.h"

// What is the same for every owner of a cue.
struct CueTemplate {
    static constexpr const char* path = "data.templateData.cue.cue_";
    explicit CueTemplate(const Record& record);

    std::string name, indexType, copyright, desc, cueDesc, cueDescTitle;
    std::optional<Price> price; // none: not for sale
    std::string shopID;         // likewise empty
    std::vector<double> evolution;
    std::vector<int> levelLimit;
    std::vector<std::string> descTech; // beside the pictures of iconTech
    TextureRecord txtLogo, iconLogo, show, list, battle, iconTech;
    CueFigures property;
};

// A cue as a player has it: level, experience, quality and six fitted parts.
class Cue {
public:
    using Ptr = std::shared_ptr<Cue>;
    static constexpr int slots = 6;

    // As everybody sees a cue that isn't theirs: level 0, quality 1, the basic parts. A new object each time.
    static Ptr getCueByID(const std::string& id = "10401001");
    static Ptr getCueByObj(const Record& served); // an owned cue as the game server describes it
    explicit Cue(const std::string& id);

    static std::vector<std::string> getCueIDList();        // in the order of the cue lists
    static std::vector<std::string> getInitialCueIDList(); // offered to new players
    static std::string getCuePropertyName(Stat stat);      // what the player reads

    const std::string id;
    const CueTemplate& data;
    int lv = 0;
    double exp = 0; // towards the next level
    int quality = 1;
    const std::array<std::string, slots>& equips() const { return equips_; }
    const Equip& equip(int slot) const { return Equip::getEquipByID(equips_.at(slot - 1)); } // slots from 1

    double stat(Stat stat) const; // with what the parts add
    double baseStat(Stat stat) const;
    int maxLv() const;
    double combineCost() const; // chips to advance from this quality; 0 at the last

    double needExp() const; // to leave this level
    struct Gain {
        double exp;
        int lv;
        double restitution; // what the level cap left over
    };
    Gain addExp(double amount);
    Event<int> evCueLvUped;

    bool checkIsMaxLv() const { return lv >= maxLv(); }
    bool checkCanLv() const;                // the player can pay for the next level
    std::set<int> checkCanEquipNew() const; // slots for which the player has a part of the next quality
    bool checkCanUpgrade() const;           // all parts are one quality above the cue
    void setEquip(int slot, const std::string& equipID);
    void advance() { ++quality; }

    enum class OwnState { notOwned, owned, equiped };
    OwnState ownState() const;
    bool isOwned() const { return ownState() != OwnState::notOwned; }

    std::shared_ptr<Picture> createLogo(DisplayNode& node, RtAgent& agent) const;
    std::shared_ptr<Picture> createLogoText(DisplayNode& node, RtAgent& agent) const;
    std::shared_ptr<Picture> createIconTech(DisplayNode& node, RtAgent& agent, int index) const; // 1 to 3
    std::shared_ptr<Picture> createInBox(DisplayNode& node, RtAgent& agent) const; // on its card in the lists

private:
    std::array<std::string, slots> equips_;
};
