#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "host/Event.h"

// A long sound, streamed from its file. Volumes are 0 to 1.
class MusicPlayer {
public:
    virtual ~MusicPlayer() = default; // stops
    virtual void play(bool loop) = 0;
    virtual void pause() = 0;
    virtual void resume() = 0;
    virtual void stop() = 0;
    virtual bool playing() const = 0;
    virtual double position() const = 0; // seconds
    virtual void seek(double seconds) = 0;
    virtual void setVolume(double volume) = 0;
    virtual double volume() const = 0;
};

// A short sound, played once or looped. Its length is known also when the sound is off.
class SoundPlayer {
public:
    virtual ~SoundPlayer() = default; // lets a one-shot sound end by itself
    virtual void play(bool loop = false) = 0;
    virtual void stop() = 0;
    virtual bool stopped() const = 0;
    virtual double length() const = 0; // seconds
    virtual void setVolume(double volume) = 0;
};

// A broken or missing file is silent, and named once. Without a sound card everything else works: when a
// sound ends and where the music stands is told by the frame clock.
class Audio {
public:
    explicit Audio(bool silent = false); // silent: as if there were no sound card
    ~Audio();
    std::unique_ptr<MusicPlayer> music(std::string_view uri);
    std::unique_ptr<SoundPlayer> sound(std::string_view uri);

    // The sound pool, for many short sounds: decoded ahead, played without an object. When it grows too
    // large, what was heard longest ago goes.
    void prepare(std::string_view uri);
    void play(std::string_view uri, double volume = 1);
    // A pool's sound, loaded or not, for the resource preloader.
    bool loaded(std::string_view uri) const;
    void unload(std::string_view uri);

    // For the developer tools: URI, bytes, loaded or unloaded.
    Event<const std::string&, size_t, bool> evResource;

    // The last hundred sounds and pieces of music that were started, for tests and the developer tools.
    struct Played {
        std::string uri;
        double volume = 1;
        double time = 0;
    };
    const std::vector<Played>& played() const;

private:
    struct Mixer; // shared with the players, which may outlive this
    class Music;
    class Sound;
    std::shared_ptr<Mixer> mixer_;
};
