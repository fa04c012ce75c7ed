#include "game/cue/Net_cue.h"

#include <utility>

#include "game/cue/Net_equip.h"
#include "game/profile/UserInfo.h"
#include "session/guides.h"

namespace {
bool finished(const char* guide) {
    return the<UserInfo>().getIsGuideEnd(guide);
}
} // namespace

void Net_cue::updateCueList(Answer callback) {
    sendRequest(
        [this, callback = std::move(callback)](Record err, const Record& reply) {
            const Record& cues = reply["data"]["ownedCues"];
            if (!err && !cues.isTable()) err = "ownedCues missing";
            if (!err)
                for (const Record& cue : cues.items())
                    if (cue["id"]) owned_[cue["id"].text()] = Cue::getCueByObj(cue);
            if (callback) callback(err, reply);
        },
        "cue.getOwnedCues");
}

Cue::Ptr Net_cue::getCueByID(const std::string& cueID) const {
    auto found = owned_.find(cueID);
    return found == owned_.end() ? Cue::getCueByID(cueID) : found->second;
}

void Net_cue::wearEquip(int slot, const std::string& cueID, const std::string& equipID, Answer callback) {
    sendRequest(
        [this, slot, cueID, equipID, callback = std::move(callback)](const Record& err, const Record& reply) {
            if (!err) {
                if (isOwnedByID(cueID)) owned_[cueID]->setEquip(slot, equipID);
                the<Net_equip>().costEquip(equipID);
            }
            if (callback) callback(err, reply);
        },
        "equip.wearEquip", Record::table({{"cueID", cueID}, {"equipID", equipID}}));
}

void Net_cue::cueLevelUp(const std::string& cueID, double exp, Answer callback) {
    sendRequest(std::move(callback), "cue.cueLevelUp", Record::table({{"cueID", cueID}, {"exp", exp}}));
}

void Net_cue::advance(const std::string& cueID, Answer callback) {
    sendRequest(std::move(callback), "cue.advance", Record::table({{"cueID", cueID}}));
}

void Net_cue::buyCue(const std::string& cueID, Answer callback) {
    const std::string& shopID = templateOf<CueTemplate>(cueID).shopID;
    if (shopID.empty()) {
        if (callback) callback(1, {});
        return;
    }
    sendRequest(
        [callback = std::move(callback)](const Record& err, const Record& reply) {
            if (!err) the<UserInfo>().updateUserInfo(reply["data"]);
            if (callback) callback(err, reply);
        },
        "shop.buyShopID", Record::table({{"shopId", shopID}}));
}

Cue::Ptr Net_cue::current() const {
    auto found = owned_.find(the<UserInfo>().getCurCue());
    return found == owned_.end() ? nullptr : found->second;
}

void Net_cue::checkCueBoxState() {
    const Cue::Ptr cue = current();
    if (!cue) return;
    const bool canLevel = cue->checkCanLv();
    const bool canEquip = !cue->checkCanEquipNew().empty();
    const bool canAdvance = cue->checkCanUpgrade() && the<UserInfo>().checkChip(cue->combineCost());

    // A guide that is still to come goes before any hint, and the parts wait until levelling has been shown.
    std::string hint;
    if (canLevel && !finished(guides::levelling))
        hint = guides::levelling;
    else if (!canLevel && canEquip && !finished(guides::levelling))
        return;
    else if (canEquip && !finished(guides::fitting))
        hint = guides::fitting;
    else if (canLevel)
        hint = "17107002";
    else if (canEquip)
        hint = "17107004";
    else if (canAdvance)
        hint = "17107003";
    if (!hint.empty()) evCueBoxNewState.dispatch(hint);
}

std::string Net_cue::checkIsHaveCueGuide() const {
    const Cue::Ptr cue = current();
    if (!cue) return "";
    if (!finished(guides::levelling)) return cue->checkCanLv() ? guides::levelling : "";
    return !finished(guides::fitting) && !cue->checkCanEquipNew().empty() ? guides::fitting : "";
}
