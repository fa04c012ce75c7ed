#include "shell/Action_guideGeneral.h"

#include "host/App.h"
#include "shell/GameAudio.h"

Action_guideGeneral::Action_guideGeneral(UIBase& father) : GameAction("unit_gameGuide", father) {
    GameAudio::stopOnceMusicWith(rtAgent);
    hide();
}

void Action_guideGeneral::setDescAndSound(const Record& guide, double delay,
                                          std::function<void(double)> done) {
    the<GameAudio>().stopOnceMusic();
    rtAgent.wait(delay, [this, guide, done = std::move(done)] {
        if (!std::exchange(shown_, true)) return say(guide, done);
        show();
        play("act_gameGuide_dissappear", [this, guide, done] { say(guide, done); });
    });
}

void Action_guideGeneral::say(const Record& guide, std::function<void(double)> done) {
    symbols.label("txt_gameGuide_npcTalk_2").setText(guide["basicData"]["tips"][1]);
    show();
    play("act_gameGuide_appear", [sound = guide["basicData"]["sound"].text(), done = std::move(done)] {
        const double length = the<GameAudio>().playMusicOnce(sound);
        if (done) done(length);
    });
}

void Action_guideGeneral::guideHide() {
    hide();
    the<GameAudio>().stopOnceMusic();
}
