#include "game/guide/Dialog_guideHitBall.h"

#include <fmt/format.h>

#include <cmath>
#include <utility>

#include "host/App.h"
#include "shell/GameAudio.h"

void Action_guideNPC::pose(const char* clip, std::function<void()> done) {
    show();
    play(clip, std::move(done));
}

Action_guideNPCTalk::Action_guideNPCTalk(UIBase& father) : GameAction("act_npcPop", father) {
    hide();
}

void Action_guideNPCTalk::appear(int tip, std::function<void()> done) {
    constexpr int tips = 5;
    for (int i = 1; i <= tips; ++i) symbols[fmt::format("text_{:02}", i)].setVisible(i == tip);
    show();
    play("act_npcPop_appear", [this, tip, done = std::move(done)] {
        the<GameAudio>().playMusicOnce(rtAgent, fmt::format("sound_guide_basic_{:02}.ogg", tip));
        if (done) done();
    });
}

void Action_guideNPCTalk::disappear(std::function<void()> done) {
    show();
    the<GameAudio>().stopOnceMusic();
    play("act_npcPop_disappear", std::move(done));
}

void Action_guideNPCTalk::wait(std::function<void()> done) {
    play("act_npcPop_stay", std::move(done));
}

void Action_guideFinger::startMove() {
    isShown_ = true;
    show();
    frames_ = timeline().evFrame.add([this](int) {
        const Point at = symbols["cont_guideFinger"].getNode()->localToScreen({0, 0});
        evAim({std::ceil(at.x), std::ceil(at.y)});
    });
    timeline().repeatAction("act_guideFinger");
}

void Action_guideFinger::stopMove() {
    if (!std::exchange(isShown_, false)) return;
    hide();
    frames_.remove();
    timeline().finish();
}

Dialog_guideHitBall::Dialog_guideHitBall()
    : GameDialog("layer_guide"),
      NPCAction(own<Action_guideNPC>(symbols["nod_guide_npc_act"])),
      talkAction(own<Action_guideNPCTalk>(symbols["nod_guide_talk_act"])),
      fingerAction(own<Action_guideFinger>(symbols["nod_guide_finger"])) {
    root().show();
}

void Dialog_guideHitBall::titleTipsShow(int tip) {
    if (tip == title_) return;
    if (title_ > 0) symbols["txt_guide_" + std::to_string(title_)].hide();
    title_ = tip;
    symbols["txt_guide_" + std::to_string(title_)].show();
}
