#include "game/card/Dialog_setNickName.h"

#include <map>
#include <utility>

#include "game/card/randomNickName.h"
#include "game/profile/UserInfo.h"
#include "host/App.h"
#include "session/analysismanager.h"
#include "session/limitString.h"
#include "shell/GameConfig.h"

namespace {

constexpr double fieldWidth = 210, fieldHeight = 42;

// What the line above the name says: to the server's refusals, and to those of `limitString`.
std::string tipsOf(const std::string& code) {
    static const std::map<std::string, const char*> tips = {
        {"310201", "|cffff0101此昵称已被占用！"},     {"310202", "|cffff0101您的名字里包含非法字符！"},
        {"310203", "|cffff0101昵称的字符超过上限！"}, {"310204", "|cffff0101昵称不能为空！"},
        {"310205", "|cffff0101宝石不足！"},           {"310206", "|cffff0101本周您已修改过名字！"},
        {"310207", "|cffff0101您已经有名字了！"},     {"310299", "|cffFF971D给自己起个拉风的名字吧！"}};
    auto tip = tips.find(code);
    return tip == tips.end() ? "" : tip->second;
}

using analysismanager::log;

} // namespace

Dialog_setNickName::Dialog_setNickName(Mode mode, std::function<void()> closed)
    : GameDialog("pop_createName"), mode_(mode), closed_(std::move(closed)) {
    const Record& shop = GameConfig::readTemplate("data.templateData.global.shop");
    price_ = shop["11604223"]["price"][1][2].number();
    if (mode_ == Mode::first) {
        setTipsInfo(tipsOf("310299"));
    } else {
        auto& cost = symbols.label("txt_createName_desc_2");
        cost.setText(fill(cost.getText(), {price_}));
        cost.show();
    }
    listeners_ += selectors.listen("btn_createName_icon_2_evTapped", [this] {
        if (!field_) return;
        field_->setText(randomNickName());
        setTipsInfo(mode_ == Mode::first ? tipsOf("310299") : ""); // what was wrong with the last one
    });
    listeners_ += selectors.listen("btn_createName_confirm_evTapped", [this] { submit(); });
    listeners_ += selectors.listen("btn_createName_exit_evTapped", [this] { dialogHide(); });
    listeners_ += selectors.listen("btn_createName_close_evTapped", [this] {
        log("basicTeach_nicknameCancel", "");
        dialogHide();
    });
    appear("createName_in", [this] {
        field_ = newField("nod_createName_name", fieldWidth, fieldHeight);
        field_->setHint("最多六个字啊", {1, 1, 1, 0.6});
    });
    analysismanager::onScreen("screen_setNickname");
}

void Dialog_setNickName::remove() {
    field_.reset();
    GameDialog::remove();
}

void Dialog_setNickName::dialogHide() {
    field_.reset();
    leave("createName_out", closed_);
}

void Dialog_setNickName::setTipsInfo(const std::string& text) {
    symbols.label("txt_createName_title_desc_1").setText(text);
    symbols["txt_createName_title_desc_1"].show();
}

void Dialog_setNickName::submit() {
    const std::string name = field_ ? field_->getText() : "";
    if (const std::string code = limitString(name); code != "310200") {
        setTipsInfo(tipsOf(code));
        return log("basicTeach_nicknameFail", tipsOf(code));
    }
    if (std::exchange(asking_, true)) return;
    auto answered = rtAgent.guard([this](const Record& err) {
        asking_ = false;
        err ? setTipsInfo(tipsOf(err.text())) : dialogHide();
    });
    // What a name costs is gone, whether or not the dialog still stands.
    auto booked = [mode = mode_, price = price_, answered](const Record& err, const Record&) mutable {
        const std::string refusal = tipsOf(err.text());
        if (mode == Mode::first) {
            log(err ? "basicTeach_nicknameFail" : "basicTeach_nicknameSuc", refusal);
        } else {
            if (!err) the<UserInfo>().testAddCurrency("gem", -price);
            log("role_nicknameChange", err ? refusal : "成功");
        }
        answered(err);
    };
    UserInfo& user = the<UserInfo>();
    mode_ == Mode::first ? user.setNickname(name, booked) : user.resetNickname(name, booked);
}
