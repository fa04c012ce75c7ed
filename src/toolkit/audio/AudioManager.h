#pragma once

#include <memory>
#include <string>

#include "host/Audio.h"
#include "host/Event.h"

// The state of all sound: one music stream, the pool of short sounds, and the player's two switches. The
// music rests while the system has the game in the background. Volumes are percentages.
class AudioManager {
public:
    explicit AudioManager(bool mute = false); // mute: the switches stay off

    void setMusic(const std::string& uri, double volume = 100); // loops; the same one again changes nothing
    void setOnceMusic(const std::string& uri);
    void setMusicVOL(double volume);
    double getMusicTell() const; // the position in seconds, 0 without music
    void setMusicSeek(double position = 0);
    void pause();
    void resume();

    void playSound(const std::string& uri, double volume = 100);
    void prepareSound(const std::string& uri);

    void setSoundOn(bool on);
    void setMusicOn(bool on);
    bool isSoundOn() const { return sound_; }
    bool isMusicOn() const { return music_; }

private:
    void startMusic(bool loop);
    void setActive(bool active);
    void playOrRest();

    std::unique_ptr<MusicPlayer> player_;
    std::string uri_;
    double volume_ = 100; // of the music, also of one that doesn't play now
    bool mute_, sound_, music_, active_ = true;
    Listeners listeners_;
};
