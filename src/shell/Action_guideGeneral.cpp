#include "shell/Action_guideGeneral.h"

#include "host/App.h"
#include "shell/GameAudio.h"

Action_guideGeneral::Action_guideGeneral(UIBase& father) : GameAction("unit_gameGuide", father) {
    hide();
}

void Action_guideGeneral::setDescAndSound(const Record& guide, double delay,
                                          std::function<void(double)> done) {
    the<GameAudio>().stopOnceMusic();
    coming_ = rtAgent.wait(delay, [this, guide, done = std::move(done)] {
        if (!std::exchange(shown_, true)) return say(guide, done);
        show();
        play("act_gameGuide_dissappear", [this, guide, done] { say(guide, done); });
    });
}

void Action_guideGeneral::say(const Record& guide, std::function<void(double)> done) {
    symbols.label("txt_gameGuide_npcTalk_2").setText(guide["basicData"]["tips"][1]);
    show();
    play("act_gameGuide_appear", [this, sound = guide["basicData"]["sound"].text(), done = std::move(done)] {
        const double length = the<GameAudio>().playMusicOnce(rtAgent, sound);
        if (done) done(length);
    });
}

void Action_guideGeneral::guideHide() {
    coming_.cancel();
    action->cancel(); // else the voice would still follow
    hide();
    the<GameAudio>().stopOnceMusic();
}
