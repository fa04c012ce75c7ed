#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "host/Audio.h"
#include "host/RtAgent.h"

// The game's sounds by bare file name. Volumes are percentages.
class GameAudio {
public:
    void playOneSound(const std::string& name, double volume = 100);

    // The talk player, which does not talk over itself. False: started; true: the last clip still plays;
    // nothing: the sound is off.
    std::optional<bool> playOneMusic(const std::string& name, double volume = 100);
    void stopPlayMusic() { stop(talk_); }

    // The voice player: one line at a time, which falls silent when its speaker ends. Its answer, the clip's
    // length in seconds, is the same with the sound off.
    double playMusicOnce(RtAgent& speaker, const std::string& name, double volume = 100);
    void stopOnceMusic() { stop(voice_); }

    void playAniMusic(const std::string& name, double volume = 100, bool loop = false);
    void stopAniMusic() { stop(animation_); }

    // Background music: fades over from what was playing, and goes on where it was left the last time.
    void playBgMusic(const std::string& name, double volume = 100);

private:
    using Player = std::unique_ptr<SoundPlayer>;
    // What plays goes on when it is only let go of.
    static void stop(Player& player) {
        if (player) player->stop();
        player.reset();
    }
    // Silent with the sound off, but its length is known.
    Player start(const std::string& name, double volume, bool loop = false);
    void startTrack();

    Player talk_, voice_, animation_;
    Listener speakerEnds_;
    std::string music_, playing_; // what is wanted, and what is heard while it fades out
    double volume_ = 0;
    Timer fadingOut_;
    std::map<std::string, double> positions_;
};
