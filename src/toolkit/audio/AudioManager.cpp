/*
 * Keeps the music's URI and volume apart from its player, so that a track chosen while music is
 * off or the game is paused can start later. Choosing another track drops the old player. The
 * system's pause and resume events and the music switch end in `playOrRest`, which pauses, resumes
 * or creates a player as the state demands. Short sounds bypass the player and are dropped, not
 * queued, while they are off.
 */
#include "toolkit/audio/AudioManager.h"

#include <cstdio>

#include "host/App.h"
#include "host/Input.h"

AudioManager::AudioManager(bool mute) : mute_(mute), sound_(!mute), music_(!mute) {
    Input& input = the<Input>();
    listeners_ += input.evPause.add([this] { setActive(false); });
    listeners_ += input.evResume.add([this] { setActive(true); });
}

void AudioManager::startMusic(bool loop) {
    player_ = the<Audio>().music(uri_);
    // The player takes a fraction: 50 percent becomes 0.5.
    player_->setVolume(volume_ / 100);
    player_->play(loop);
}

void AudioManager::setMusic(const std::string& uri, double volume) {
    if (uri == uri_) return;
    uri_ = uri;
    volume_ = volume;
    player_.reset();
    if (!music_ || !active_ || uri_.empty()) return;
    startMusic(true);
    std::printf("Play music: %s\n", uri_.c_str());
}

// Unlike `setMusic`, this has no check for the same URI, so naming the current track again makes a
// new player for it.
void AudioManager::setOnceMusic(const std::string& uri) {
    uri_ = uri;
    volume_ = 100;
    player_.reset();
    if (music_ && active_ && !uri_.empty()) startMusic(false);
}

void AudioManager::setMusicVOL(double volume) {
    volume_ = volume;
    if (player_) player_->setVolume(volume / 100);
}

double AudioManager::getMusicTell() const {
    return player_ ? player_->position() : 0;
}

void AudioManager::setMusicSeek(double position) {
    if (player_) player_->seek(position);
}

void AudioManager::pause() {
    if (player_) player_->pause();
}

void AudioManager::resume() {
    if (player_) player_->resume();
}

void AudioManager::playSound(const std::string& uri, double volume) {
    if (!sound_ || !active_) return;
    std::printf("Play sound: %s\n", uri.c_str());
    the<Audio>().play(uri, volume / 100);
}

void AudioManager::prepareSound(const std::string& uri) {
    the<Audio>().prepare(uri);
}

void AudioManager::setSoundOn(bool on) {
    if (!mute_) sound_ = on;
}

void AudioManager::setMusicOn(bool on) {
    if (mute_) return;
    music_ = on;
    playOrRest();
}

void AudioManager::setActive(bool active) {
    active_ = active;
    playOrRest();
}

void AudioManager::playOrRest() {
    if (!music_ || !active_)
        pause();
    else if (player_)
        player_->resume();
    else if (!uri_.empty())
        startMusic(true);
}
