#include "game/lobby/Widget_mainMaster.h"

#include "host/App.h"
#include "shell/GameAudio.h"

namespace {
constexpr int textSize = 18;
}

Widget_mainMaster::Widget_mainMaster(RtAgent& owner, UIBase& father, bool backdrop)
    : GameWidget(owner, "unit_mainNpc", father) {
    symbols["s9_mainNpc_qvrBg"].setVisible(backdrop);
    listeners_ += selectors.listen("btn_mainNpc_qvr_evTapped", [this] { evMainNPC(); });
}

void Widget_mainMaster::talkShow(const Guide& guide, std::function<void()> done) {
    the<GameAudio>().stopOnceMusic();
    if (!talk_) {
        talk_ = own<Widget_talkEnemy>(rtAgent, symbols["cont_mainNpc_tips"]);
        talk_->setFontSize(textSize);
    }
    talk_->showTips(guide.tips, 0, std::move(done),
                    [this, sound = guide.sound] { return the<GameAudio>().playMusicOnce(rtAgent, sound); });
}
