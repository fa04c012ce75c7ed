#include "game/card/Dialog_playerInfo.h"

#include <cstdio>
#include <utility>

#include "game/card/Dialog_setNickName.h"
#include "game/card/PlayerCard.h"
#include "host/App.h"
#include "host/Input.h"
#include "session/Cache.h"
#include "session/analysismanager.h"
#include "shell/standing.h"

using Panel = Widget_playerDesc::Panel;

namespace {

class OwnCard;
struct Current {
    OwnCard* card = nullptr;
};

using analysismanager::log;

class OwnCard : public PlayerCard {
public:
    OwnCard(std::function<void()> closed, Dialog_playerInfo::Mode mode)
        : closed_(std::move(closed)), mode_(mode), head_(the<UserInfo>().getHeadID()) {
        theOrNew<Current>().card = this;
        listen();
        fillIn();
        fetchStat();
        log("role_selfHeadClick");
    }

    void remove() override {
        Current& current = theOrNew<Current>();
        if (current.card == this) {
            current.card = nullptr;
            // Those who show the head that was only tried on go back to the real one.
            const UserInfo& user = the<UserInfo>();
            if (head_ != user.getHeadID()) user.evHead(user.getHeadID());
        }
        PlayerCard::remove();
    }

    void close() {
        dialogHide([this] { std::exchange(closed_, {})(); });
    }
    // For the card that comes in place of this one.
    std::function<void()> giveUp() {
        remove();
        return std::move(closed_);
    }

private:
    void listen() {
        listeners_ += selectors.listen("btn_role_evTapped", [this] {
            UserInfo& user = the<UserInfo>();
            if (head_ != user.getHeadID()) user.setHeadID(head_);
            close();
        });
        listeners_ += selectors.listen("btn_role_cup_evTapped", [this] {
            forgetNewRings();
            log("role_honorBtnClick");
        });
        listeners_ += selectors.listen("btn_role_chg_head_evTapped", [this] {
            showPanel(Panel::head);
            log("role_headChangeBtnClick");
        });
        listeners_ += selectors.listen("btn_role_changename_evTapped", [this] {
            log("role_nicknameBtnClick");
            using Mode = Dialog_setNickName::Mode;
            stand<Dialog_setNickName>(
                the<UserInfo>().isUnnamed() ? Mode::first : Mode::rename, rtAgent.guard([this] {
                    symbols.label("txt_role_playername").setText(the<UserInfo>().getNickname());
                }))
                .endWith(rtAgent);
        });
        listeners_ += the<UserInfo>().evVipState.add([this](bool vip) { setVip(vip); });
        listeners_ += body_->evChangeHead.add([this](const std::string& id) { chooseHead(id); });
    }

    void fillIn() {
        const Cache& cache = the<Cache>();
        setInfo(the<UserInfo>().getBaseInfo());
        body_->initPlayerHead(Config_head::getHeadDataList(Config_head::getHeadIDList()));
        body_->initPlayerRing(the<Net_master>().getOwnedRingList(), true);
        symbols["spi_role_cup_new"].setVisible(cache.getData("playerInfo")["newRing"].size() > 0);
        known_ = powersOf(cache.getData("statInfo"));
        body_->initPlayerPower(known_);
        body_->initTitleName(textList(cache.getData("titleName")));
    }

    // The card shows what is known when the server refuses.
    void fetchStat() {
        the<UserInfo>().getStatInfo(rtAgent.guard([this](const Record& err, const Record& data) {
            if (err) std::printf("没有统计数据！！！%s\n", err.text().c_str());
            const PlayerStat stat(data);
            body_->initVerticalBar(stat.times);
            body_->initBaseInfo(stat);
            // A device that has shown no card yet has nothing to compare with.
            if (const Powers now = powersOf(stat.attr); !err && mode_ == Dialog_playerInfo::Mode::look &&
                                                        the<Cache>().getData("titleName").size() == 0)
                body_->setPlayerPower(now, now);
            the<Input>().cancelTouches(); // at a table, a finger may be about to shoot below it
            dialogShow([this, err, stat] {
                err ? updateTitle() : updateStat(stat);
                analysismanager::onScreen("screen_roleInfo");
            });
        }));
    }

    // A round that has just been completed is shown to its end, and then what it has changed.
    void updateStat(const PlayerStat& stat) {
        auto keep = [this, attr = stat.attr] {
            the<Cache>().saveData("statInfo", attr);
            updateTitle();
        };
        if (mode_ != Dialog_playerInfo::Mode::afterMatch || stat.times != 0) return keep();
        body_->setVerticalBar(roundOfMatches - 1, roundOfMatches, [this, stat, keep] {
            body_->setPlayerPower(known_, powersOf(stat.attr));
            body_->setVerticalBar(roundOfMatches, 0, keep);
        });
    }

    // The title counts as seen also when the card is closed before the answer.
    void updateTitle() {
        auto change = rtAgent.guard([this](const TitleIds& title) { body_->titleNameChange(title); });
        the<UserInfo>().getTitleRole([change, mode = mode_](const Record& err, const Record& data) mutable {
            if (err) return printError("获取称号失败：", err);
            const TitleIds title = textList(data);
            if (mode == Dialog_playerInfo::Mode::afterMatch) log("role_getTitleNotNew", titleText(title));
            the<Cache>().saveData("titleName", data);
            change(title);
        });
    }

    void forgetNewRings() {
        Cache& cache = the<Cache>();
        if (!cache.getData("playerInfo").has("newRing")) return;
        cache.saveValueWithKey("playerInfo", "newRing", Record::list());
        symbols["spi_role_cup_new"].hide();
    }

    // Everyone shows it at once; the profile gets it when the card is closed.
    void chooseHead(const std::string& id) {
        if (id == head_) return;
        head_ = id;
        the<UserInfo>().evHead(id);
        setHeadIcon(id);
        log("role_headChangeSuc");
    }

    std::function<void()> closed_;
    const Dialog_playerInfo::Mode mode_;
    std::string head_; // chosen on this card
    Powers known_{};   // as the card showed them last
};

} // namespace

GameDialog& Dialog_playerInfo::open(std::function<void()> closed, Mode mode) {
    std::function<void()> earlier;
    if (OwnCard* card = theOrNew<Current>().card) earlier = card->giveUp();
    auto both = [earlier = std::move(earlier), closed = std::move(closed)] {
        if (earlier) earlier();
        if (closed) closed();
    };
    return stand<OwnCard>(both, mode);
}

void Dialog_playerInfo::clear() {
    if (OwnCard* card = theOrNew<Current>().card) card->close();
}
