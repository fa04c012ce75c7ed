/*
 * Plays effects, three kinds of single clip, and background music. The talk player refuses a new
 * clip while the old one runs; the voice and animation players stop the old one first. For the
 * background, music_ is the track that is wanted and playing_ the one that is heard. playBgMusic
 * fades the heard one out, and startTrack brings in whatever is wanted by then.
 */
#include "shell/GameAudio.h"

#include <cstdio>

#include "host/App.h"
#include "shell/GameDirector.h"
#include "toolkit/audio/AudioManager.h"
#include "toolkit/effects/transition.h"

namespace {
constexpr double fadeTime = 2;

std::string soundUri(const std::string& name) {
    return "res://audio/sound/" + name;
}

// Fades run on the one agent that no refresh replaces, so they go on while screens change.
Timer fade(double from, double to, std::function<void()> done = {}) {
    return transition::change(
        the<GameDirector>().getRtAgent("audio"), fadeTime, from, to,
        [](double volume) { the<AudioManager>().setMusicVOL(volume); }, std::move(done));
}
} // namespace

void GameAudio::playOneSound(const std::string& name, double volume) {
    the<AudioManager>().playSound(soundUri(name), volume);
}

GameAudio::Player GameAudio::start(const std::string& name, double volume, bool loop) {
    Player player = the<Audio>().sound(soundUri(name));
    // The player takes a fraction: 50 percent becomes 0.5.
    player->setVolume(volume / 100);
    if (the<AudioManager>().isSoundOn()) player->play(loop);
    return player;
}

std::optional<bool> GameAudio::playOneMusic(const std::string& name, double volume) {
    if (!the<AudioManager>().isSoundOn()) return {};
    if (talk_ && !talk_->stopped()) {
        std::puts("您说话太快了，歇歇吧~~~~~~");
        return true;
    }
    talk_.reset();
    talk_ = start(name, volume);
    std::printf("Play One Music: %s\n", soundUri(name).c_str());
    return false;
}

double GameAudio::playMusicOnce(RtAgent& speaker, const std::string& name, double volume) {
    stop(voice_);
    voice_ = start(name, volume);
    // This is the listener for the newest speaker, whose end stops the line that plays then.
    speakerEnds_ = speaker.evDestroyed.add([this] { stopOnceMusic(); });
    const double length = voice_->length();
    std::printf("Play One Music: %s %g\n", soundUri(name).c_str(), length);
    return length;
}

void GameAudio::playAniMusic(const std::string& name, double volume, bool loop) {
    stop(animation_);
    animation_ = start(name, volume, loop);
}

void GameAudio::playBgMusic(const std::string& name, double volume) {
    // The wish is stored even while a fade runs. If A is heard and B, then C are asked for during
    // its fade, C follows and B is never heard. Asking again for the track already wanted changes
    // nothing, its volume included.
    if (std::exchange(music_, name) == name) return;
    volume_ = volume;
    if (playing_.empty()) return startTrack();
    if (fadingOut_.active()) return; // what is wanted at its end comes next
    fadingOut_ = fade(volume, 0, [this] {
        // The position must be saved before startTrack, which overwrites playing_ and loads
        // another track.
        positions_[playing_] = the<AudioManager>().getMusicTell();
        startTrack();
    });
}

void GameAudio::startTrack() {
    playing_ = music_;
    AudioManager& manager = the<AudioManager>();
    manager.setMusic("res://audio/music/" + music_, 0);
    // A track that was never left has no entry yet; the lookup makes one of 0, so it starts at its
    // beginning.
    manager.setMusicSeek(positions_[music_]);
    fade(0, volume_);
}
