/*
 * Shows the cue stick: hangs its three pictures into the layout, slides it back for a stroke and
 * plays the clips of a shot. Both wait and shot reset the pull before their clip starts, and the
 * hand that one method shows is hidden again by wait.
 */
#include "game/table/Action_cue.h"

#include "host/Pictures.h"

void Action_cue::setCue(const CuePictures& pictures) {
    const std::pair<const char*, const TextureRecord*> parts[] = {{"cont_GameCue_cue_1", &pictures.cue},
                                                                  {"cont_GameCue_cue_2", &pictures.ferrule},
                                                                  {"cont_GameCue_cue_3", &pictures.tip}};
    for (auto& [name, picture] : parts) {
        // Emptied first, so that a second call replaces the old picture and doesn't add to it.
        DisplayNode& node = *symbols[name].getNode();
        while (!node.children().empty()) node.children().back()->remove();
        picture->create(node, rtAgent);
    }
}

void Action_cue::pull(double share) {
    constexpr double most = 72;
    // A share of 0.5 puts the stick at -36; the share isn't limited here.
    symbols["nod_GameCue_pull"].setPosition(-most * share, {});
}

void Action_cue::wait(std::function<void()> done) {
    pull(0);
    symbols["spi_GameCue_hand"].hide();
    play("ani_player_cue_wait", std::move(done));
}

void Action_cue::aim() {
    timeline().repeatAction("ani_player_cue_player_amin");
}

void Action_cue::hand(std::function<void()> done) {
    symbols["spi_GameCue_hand"].show();
    play("ani_player_cue_master_in", std::move(done));
}

void Action_cue::masterAim() {
    timeline().repeatAction("ani_player_cue_master_amin");
}

void Action_cue::shot(std::function<void()> done) {
    // The reset waits with the clip, so the stick stays drawn back until the running one has
    // finished.
    timeline().waitFinish(rtAgent.guard([this, done = std::move(done)] {
        pull(0);
        play("ani_player_cue_shot", done);
    }));
}

void Action_cue::afterShot(std::function<void()> done) {
    play("ani_player_cue_out", std::move(done));
}
