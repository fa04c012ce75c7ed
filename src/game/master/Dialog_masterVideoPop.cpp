#include "game/master/Dialog_masterVideoPop.h"

#include <cmath>

#include "shell/GameAudio.h"
#include "shell/publicFuncs.h"
#include "toolkit/core/algorithm.h"

Dialog_masterVideoPop::Dialog_masterVideoPop(const Record& info)
    : GameDialog("pop_masterVideoFrame"), labels_(info["textureData"]["button"]) {
    const Record &basic = info["basicData"], &tips = basic["tips"];
    symbols["s9_masterVideoFrame_os"].setSize(tips[4].number(), tips[5].number());
    symbols.label("txt_masterVideoFrame_vipDesc").setText(basic["privilege"]);
    label("cont_masterVideoFrame_icon_exit", 1);
    confirmLabel_ = label("cont_masterVideoFrame_icon_confirm", 2);
    coach_ = own<Widget_talkPlayer>(rtAgent, symbols["cont_masterVideoFrame_unit_talkPalyer"]);

    const std::pair<const char*, bool> buttons[] = {{"btn_masterVideoFrame_confirm_evTapped", true},
                                                    {"btn_masterVideoFrame_exit_evTapped", false},
                                                    {"btn_masterVideoFrame_close_evTapped", false}};
    for (auto& [button, confirmed] : buttons)
        listeners_ += selectors.listen(button, [this, confirmed = confirmed] { evClose(confirmed); });

    const int line = lineOf(basic["sound"], static_cast<int>(randomf(1, 1001)));
    const Record words = Record::list({tips[line], tips[6], tips[7]});
    appear("masterVideoFrame_in", [this, words, voice = basic["sound"][line][1].text()] {
        coach_->showTips(words);
        the<GameAudio>().playMusicOnce(rtAgent, voice);
    });
}

int Dialog_masterVideoPop::lineOf(const Record& lines, int drawn) {
    int line = 0;
    double reached = 0;
    for (const Record& chance : lines.items()) {
        ++line;
        reached += 1000 * chance[2].number();
        if (drawn <= std::round(reached)) break;
    }
    return line;
}

std::shared_ptr<Picture> Dialog_masterVideoPop::label(const char* container, size_t index) {
    return labels_.create(*symbols[container].getNode(), rtAgent, index);
}

Dialog_masterVideoPop& Dialog_masterVideoPop::withPrice(const Price& price) {
    constexpr double chipScale = 0.72; // its picture is larger than the others
    symbols.label("fnt_masterVideoFrame_price_num").setText(price.amount);
    auto icon = publicFuncs::createOneImgWithPlist(rtAgent, symbols["cont_masterVideoFrame_iconDesc"],
                                                   "res://ani/asset/general/spi/general_01.plist",
                                                   "icon_asset_" + price.currency + "_01.png");
    if (price.currency == "chip") icon->setScale(chipScale, chipScale);
    return *this;
}

Dialog_masterVideoPop& Dialog_masterVideoPop::withVipFreeTimes(int times) {
    if (times <= 0) return *this;
    symbols.label("fnt_masterVideoFrame_price_num").setText(0);
    confirmLabel_->remove();
    confirmLabel_ = label("cont_masterVideoFrame_icon_confirm", 3);
    return *this;
}

void Dialog_masterVideoPop::dialogHide(std::function<void()> done) {
    disappear("masterVideoFrame_out", [done = std::move(done)] {
        the<GameAudio>().stopOnceMusic();
        if (done) done();
    });
}
