/*
 * Plays sounds and music through SDL_mixer. One Mixer, shared by Audio and its players, holds the
 * device, the decoded chunks, the channels in use and the log of what was started. A short sound
 * is read, checked and decoded whole into the pool, then put on a channel; a piece of music keeps
 * its encoded bytes and is streamed from them. The device opens at the first load whose file could
 * be read. Ends and positions are worked out from the Loop's clock, so they hold also when nothing
 * can be heard.
 */
#include "host/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <set>

#include "host/App.h"
#include "host/Files.h"
#include "host/Limiter.h"
#include "host/Loop.h"
#include "host/print.h"

namespace {

// The channel count is also the size of Mixer::playing, which is indexed by channel number.
constexpr int sampleRate = 44100, channelCount = 32;
constexpr int latency = 1024; // samples: a ball is heard within two frames of its hit
// 44100 * 2 * 4 = 352800. This holds for decoded chunks because the device is opened as stereo
// float and may not choose another form.
constexpr double bytesPerSecond = sampleRate * 2 * sizeof(float);
constexpr size_t mostDecoded = 32 << 20; // bytes: a minute and a half

using Chunk = std::shared_ptr<Mix_Chunk>;

// Clamped before it is scaled to SDL's 0 to 128: 0.5 gives 64, and 1.7 gives 128.
int toSdl(double volume) {
    return static_cast<int>(std::lround(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME));
}

// Empty when the mixer may have the file. It would try many more formats on what it doesn't know, and divides
// by whatever a WAV file says of itself.
std::string_view problemOf(std::string_view bytes) {
    if (bytes.starts_with("OggS")) return {};
    // The 44 bytes also keep the fixed offsets read below inside the file.
    if (!bytes.starts_with("RIFF") || bytes.size() < 44) return "neither Ogg nor WAV";
    uint16_t channels; // little-endian, like every machine that the game runs on
    uint32_t rate;
    std::memcpy(&channels, bytes.data() + 22, sizeof channels);
    std::memcpy(&rate, bytes.data() + 24, sizeof rate);
    // The offsets count on the format block coming first: 12, plus 8 for its name and size, plus 2
    // for the coding, makes 22. A file with another block ahead of it is refused.
    bool usual = bytes.substr(12, 4) == "fmt " && (channels == 1 || channels == 2);
    return usual && rate >= 8000 && rate <= 96000 ? "" : "a WAV file of an unusual form";
}

// 705600 bytes are two seconds. A sound that couldn't be loaded has length 0, so its player counts
// as stopped at once.
double lengthOf(const Chunk& chunk) {
    return chunk ? chunk->alen / bytesPerSecond : 0;
}

} // namespace

struct Audio::Mixer {
    struct Decoded {
        Chunk chunk;
        double heard; // or made, when it has not been heard yet
    };
    const bool silent;
    // Leaves untried once and never returns to it, so a device that failed isn't tried again for
    // each sound.
    enum { untried, works, fails } device = untried;
    std::map<std::string, Decoded, std::less<>> chunks;
    // Indexed by channel. The reference lets an unloaded sound play to its end, since
    // Mix_FreeChunk would halt it.
    std::vector<Chunk> playing = std::vector<Chunk>(channelCount); // kept until the channel is used again
    const void* musicPlayer = nullptr;                             // the mixer plays one piece at a time
    std::set<std::string, std::less<>> complained;
    std::vector<Played> played;
    // Its address is handed to the mixer, so it must stay in place until the callback is removed.
    Limiter limiter; // runs in the mixer's thread

    explicit Mixer(bool s) : silent(s) {}
    ~Mixer() {
        if (device != works) return;
        Mix_SetPostMix(nullptr, nullptr); // the device goes on while another mixer has it open
        Mix_HaltChannel(-1);
        // Both are emptied before the mixer closes, because their deleters call Mix_FreeChunk.
        // Left to the members' own destruction, that would come after Mix_CloseAudio.
        playing.clear();
        chunks.clear();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    // The device is opened for the first sound, not before the first picture.
    bool open() {
        if (device != untried) return device == works;
        // The real device first, unless silent, then SDL's dummy driver, with which files are
        // still decoded and have a length. It fails only when both do.
        device = (!silent && start(nullptr)) || start("dummy") ? works : fails;
        if (device == works) {
            Mix_AllocateChannels(channelCount);
            auto limit = [](void* limiter, Uint8* stream, int bytes) {
                static_cast<Limiter*>(limiter)->run(
                    {reinterpret_cast<float*>(stream), bytes / sizeof(float)});
            };
            Mix_SetPostMix(limit, &limiter);
        } else {
            print(stderr, "no sound: {}\n", SDL_GetError());
        }
        return device == works;
    }

    static bool start(const char* driver) {
        // Copied, since the pointer may not outlive the SDL_setenv below.
        std::string usual = SDL_getenv("SDL_AUDIODRIVER") ? SDL_getenv("SDL_AUDIODRIVER") : "";
        if (driver) SDL_setenv("SDL_AUDIODRIVER", driver, 1);
        bool ready = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
        // SDL reads the variable while it starts the audio part, so the forced driver is needed
        // for that one call only.
        if (driver) SDL_setenv("SDL_AUDIODRIVER", usual.c_str(), 1);
        int samples = driver ? latency / 4 : latency; // a device that isn't heard closes the sooner
        // The last 0 forbids changes to rate, format and channels. bytesPerSecond and the
        // limiter's view of the stream as floats rest on that.
        if (ready && Mix_OpenAudioDevice(sampleRate, AUDIO_F32SYS, 2, samples, nullptr, 0) == 0) return true;
        // Undoes the start, so that the next attempt can pick another driver.
        if (ready) SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }

    void complain(std::string_view uri, std::string_view problem) {
        // The insertion succeeds only for a new URI, so a file is named once even if it later
        // fails in another way.
        if (complained.emplace(uri).second) print(stderr, "cannot play {}: {}\n", uri, problem);
    }

    void note(std::string_view uri, double volume) {
        const double now = the<Loop>().now();
        // Music has no chunk, so for it only the log grows.
        if (auto known = chunks.find(uri); known != chunks.end()) known->second.heard = now;
        if (played.size() == 100) played.erase(played.begin());
        played.push_back({std::string(uri), volume, now});
    }

    // Empty after a failure, which has then been reported. An empty file counts as a failure too,
    // since problemOf refuses it.
    std::string read(std::string_view uri) {
        auto bytes = the<Files>().readAs(uri, [](const std::string& bytes) {
            const std::string_view problem = problemOf(bytes);
            return problem.empty() ? bytes : Result<std::string>::failure(std::string(problem));
        });
        if (bytes) return std::move(*bytes);
        complain(uri, bytes.error());
        return {};
    }

    Chunk find(std::string_view uri) const {
        auto known = chunks.find(uri);
        return known == chunks.end() ? nullptr : known->second.chunk;
    }

    // Reads before it opens the device, so a missing file doesn't open it. A failure isn't
    // remembered: the next call tries again, without a second message.
    Chunk load(std::string_view uri) {
        if (Chunk known = find(uri)) return known;
        std::string bytes = read(uri);
        if (bytes.empty() || !open()) return nullptr;
        SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
        // The bytes aren't copied, but decoding is over before they go. The deleter tests for null
        // because a shared_ptr calls it for a null pointer as well.
        Chunk chunk(Mix_LoadWAV_RW(source, 1), [](Mix_Chunk* old) {
            if (old) Mix_FreeChunk(old);
        });
        if (!chunk) {
            complain(uri, Mix_GetError());
            return nullptr;
        }
        chunks[std::string(uri)] = {chunk, the<Loop>().now()};
        return chunk;
    }

    // The sound that was heard longest ago, when together they are too large.
    std::string tooMuch() const {
        size_t bytes = 0;
        for (auto& [uri, decoded] : chunks) bytes += decoded.chunk->alen;
        // One sound may stay however large it is, so the loop in prepare() comes to an end.
        if (bytes <= mostDecoded || chunks.size() == 1) return {};
        return std::ranges::min_element(chunks, {}, [](auto& known) { return known.second.heard; })->first;
    }

    // The channel, or -1 when there is nothing to play or no room.
    int play(const Chunk& chunk, double volume, bool loop) {
        int channel = chunk ? Mix_PlayChannel(-1, chunk.get(), loop ? -1 : 0) : -1;
        if (channel < 0) return -1;
        // The volume belongs to the channel and outlasts the sound, so it is set at each start.
        Mix_Volume(channel, toSdl(volume));
        playing[static_cast<size_t>(channel)] = chunk;
        return channel;
    }
    // Channel numbers are used again, so the number alone isn't enough: the channel must still
    // have this chunk and be sounding.
    bool holds(int channel, const Chunk& chunk) const {
        return channel >= 0 && playing[static_cast<size_t>(channel)] == chunk && Mix_Playing(channel);
    }
};

// While it runs, the position is now minus startedAt_; otherwise it is passed_. Played at 10 and
// paused at 13.5, it keeps 3.5; resumed at 20, it sets startedAt_ to 16.5, so at 21 the position
// is 4.5.
class Audio::Music : public MusicPlayer {
public:
    Music(std::shared_ptr<Mixer> mixer, std::string_view uri)
        : mixer_(std::move(mixer)), uri_(uri), bytes_(mixer_->read(uri)) {
        if (bytes_.empty() || !mixer_->open()) return;
        SDL_RWops* source = SDL_RWFromConstMem(bytes_.data(), static_cast<int>(bytes_.size()));
        music_ = Mix_LoadMUS_RW(source, 1);
        if (!music_) mixer_->complain(uri, Mix_GetError());
        // The duration is negative when unknown; 0 then makes position() answer 0.
        length_ = music_ ? std::max(Mix_MusicDuration(music_), 0.0) : 0;
    }
    ~Music() override {
        stop();
        // Freed here, before the members go, since it still reads from bytes_.
        if (music_) Mix_FreeMusic(music_);
    }

    void play(bool loop) override {
        loop_ = loop;
        running_ = music_ != nullptr;
        startedAt_ = now() - passed_;
        if (!music_) return;
        // Takes the mixer over. The piece that had it finds current() false from now on, and so no
        // longer counts as playing.
        mixer_->musicPlayer = this;
        Mix_VolumeMusic(toSdl(volume_)); // first, or a faded start begins with a crack
        Mix_PlayMusic(music_, loop ? -1 : 0);
        if (passed_ > 0) Mix_SetMusicPosition(passed_);
        passed_ = 0;
        mixer_->note(uri_, volume_);
    }
    void pause() override {
        if (!playing()) return;
        passed_ = now() - startedAt_;
        running_ = false;
        Mix_PauseMusic();
    }
    void resume() override {
        if (running_ || !current() || !Mix_PausedMusic()) return;
        startedAt_ = now() - passed_;
        running_ = true;
        Mix_ResumeMusic();
    }
    void stop() override {
        running_ = false;
        passed_ = 0;
        // Another piece may have taken the mixer, and that one must not be halted.
        if (!current()) return;
        Mix_HaltMusic();
        mixer_->musicPlayer = nullptr;
    }
    bool playing() const override { return running_ && current() && (loop_ || now() - startedAt_ < length_); }

    double position() const override {
        double passed = running_ ? now() - startedAt_ : passed_;
        if (length_ <= 0) return 0;
        // With a length of 10, 23 seconds are position 3 in a loop and 10 otherwise.
        return loop_ ? std::fmod(passed, length_) : std::min(passed, length_);
    }
    void seek(double seconds) override {
        // Seeking to 4 at time 50 sets startedAt_ to 46 while it runs, or passed_ to 4 while it
        // doesn't.
        seconds = std::clamp(seconds, 0.0, length_);
        (running_ ? startedAt_ : passed_) = running_ ? now() - seconds : seconds;
        if (current()) Mix_SetMusicPosition(seconds);
    }
    void setVolume(double volume) override {
        volume_ = std::clamp(volume, 0.0, 1.0);
        if (current()) Mix_VolumeMusic(toSdl(volume_));
    }
    double volume() const override { return volume_; }

private:
    static double now() { return the<Loop>().now(); }
    bool current() const { return mixer_->musicPlayer == this; }

    std::shared_ptr<Mixer> mixer_;
    std::string uri_, bytes_; // the mixer reads them while it plays
    Mix_Music* music_ = nullptr;
    double length_ = 0, volume_ = 1;
    double startedAt_ = 0; // while it is running
    double passed_ = 0;    // while it isn't: where it goes on
    bool loop_ = false, running_ = false;
};

class Audio::Sound : public SoundPlayer {
public:
    Sound(std::shared_ptr<Mixer> mixer, std::string_view uri)
        : mixer_(std::move(mixer)), uri_(uri), chunk_(mixer_->find(uri)) {}
    ~Sound() override {
        // Nobody could stop a loop after this. A one-shot goes on, its chunk held by
        // Mixer::playing.
        if (loop_) stop();
    }

    void play(bool loop) override {
        stop();
        loop_ = loop;
        // Set whether or not a channel is found, so stopped() turns true at the same time with no
        // sound.
        endsAt_ = the<Loop>().now() + length();
        channel_ = mixer_->play(chunk_, volume_, loop);
        mixer_->note(uri_, volume_);
    }
    void stop() override {
        if (mixer_->holds(channel_, chunk_)) Mix_HaltChannel(channel_);
        channel_ = -1;
        loop_ = false;
        endsAt_ = 0;
    }
    bool stopped() const override { return !loop_ && the<Loop>().now() >= endsAt_; }
    double length() const override { return lengthOf(chunk_); }
    void setVolume(double volume) override {
        volume_ = volume;
        if (mixer_->holds(channel_, chunk_)) Mix_Volume(channel_, toSdl(volume));
    }

private:
    // Declared before chunk_, so the chunk is let go while the mixer still exists.
    std::shared_ptr<Mixer> mixer_;
    std::string uri_;
    Chunk chunk_;
    int channel_ = -1;
    double volume_ = 1, endsAt_ = 0;
    bool loop_ = false;
};

Audio::Audio(bool silent) : mixer_(std::make_shared<Mixer>(silent)) {}
Audio::~Audio() = default;

std::unique_ptr<MusicPlayer> Audio::music(std::string_view uri) {
    return std::make_unique<Music>(mixer_, uri);
}

std::unique_ptr<SoundPlayer> Audio::sound(std::string_view uri) {
    prepare(uri);
    return std::make_unique<Sound>(mixer_, uri);
}

void Audio::prepare(std::string_view uri) {
    if (loaded(uri)) return;
    if (Chunk chunk = mixer_->load(uri)) evResource(std::string(uri), chunk->alen, true);
    // With 30 MB held and 5 added, unloading the oldest one of 4 leaves 31, under the limit, and
    // the loop ends.
    for (std::string old; !(old = mixer_->tooMuch()).empty();) unload(old);
}

void Audio::play(std::string_view uri, double volume) {
    prepare(uri);
    mixer_->play(mixer_->find(uri), volume, false);
    // Noted even when nothing could be played.
    mixer_->note(uri, volume);
}

bool Audio::loaded(std::string_view uri) const {
    return mixer_->find(uri) != nullptr;
}

void Audio::unload(std::string_view uri) {
    // This reference keeps the size readable after the entry is erased. Listeners are told last,
    // when loaded() is already false.
    Chunk chunk = mixer_->find(uri);
    if (!chunk) return;
    mixer_->chunks.erase(mixer_->chunks.find(uri));
    evResource(std::string(uri), chunk->alen, false);
}

const std::vector<Audio::Played>& Audio::played() const {
    return mixer_->played;
}
