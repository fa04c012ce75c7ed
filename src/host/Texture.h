#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "host/Bitmap.h"
#include "host/Event.h"
#include "host/Geometry.h"

struct Sampler {
    bool linear = true, repeat = false;
    bool operator==(const Sampler&) const = default;
};

// One picture in the graphics memory; one object per URI. Drawing an unloaded one loads it, and after a lost
// context everything loads again by itself. A broken file is named once and drawn as a marked placeholder.
class Texture : public std::enable_shared_from_this<Texture> {
public:
    enum class State { unloaded, loading, loaded, failed };

    const std::string& uri() const { return uri_; }
    State state() const { return state_; }
    bool loaded() const { return state_ == State::loaded; }
    bool loading() const { return state_ == State::loading; }
    void startLoad(); // in the background
    void load();      // now
    void unload();

    // Loads the picture when needed. A variant for finer screens is as large as the plain one, and so is what
    // is drawn of it.
    double width();
    double height();

    // An empty texture (a glyph atlas) is written to directly. evLost tells that its content is gone.
    void clear(int x, int y, int w, int h);
    void write(int x, int y, const Bitmap& bitmap);
    Event<> evLost;

    ~Texture();

private:
    friend class Textures;
    friend class Canvas;
    Texture() = default;
    size_t bytes() const { return size_t(width_) * height_ * 4; }
    std::filesystem::path find();
    void finish(const Result<Bitmap>& picture);
    void upload(int width, int height, const char* pixels);
    void forget(); // the graphics memory is already gone
    void sample(const Sampler& sampler);

    std::string uri_;
    State state_ = State::unloaded;
    int width_ = 0, height_ = 0; // in pixels
    double scale_ = 1;           // of the variant that was read
    unsigned id_ = 0;
    bool mipmaps_ = false;
    Sampler sampler_;
    unsigned lastFrame_ = 0; // in which it was drawn
    struct Pending;
    std::shared_ptr<Pending> pending_;
    class Textures* owner_ = nullptr;
};
using TexturePtr = std::shared_ptr<Texture>;

// Keeps what was loaded, so that coming back to a screen is quick; what nobody uses goes, oldest first, when
// the graphics memory grows too full.
class Textures {
public:
    Textures();
    ~Textures();

    TexturePtr get(std::string_view uri, bool mipmaps = false);
    TexturePtr empty(int width, int height);
    // Uploads what the background thread has decoded; called once a frame.
    void update();

    void setBudget(size_t bytes) { budget_ = bytes; }
    size_t bytes() const { return bytes_; }

    // For the developer tools: URI, bytes, loaded or unloaded.
    Event<const std::string&, size_t, bool> evResource;

private:
    friend class Texture;
    std::vector<TexturePtr> all() const;
    void dropUnused();
    void contextLost();

    std::map<std::string, TexturePtr, std::less<>> textures_;
    std::vector<std::weak_ptr<Texture>> empties_;
    std::vector<unsigned> dropped_; // deleted between frames, since a batch may still draw them
    std::set<std::string> reported_;
    size_t bytes_ = 0, budget_ = size_t(192) << 20;
    Listener contextLost_;
    struct Worker;
    std::unique_ptr<Worker> worker_;
};
