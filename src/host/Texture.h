#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "host/Event.h"
#include "host/Geometry.h"

// Pixels of a decoded picture, premultiplied RGBA, row by row from the top.
struct Bitmap {
    int width = 0, height = 0;
    std::string pixels;
};

// One picture in the graphics memory; one object per URI. Drawing an unloaded one loads it, and after a lost
// context everything loads again by itself. A broken file is named once and drawn as a marked placeholder.
class Texture {
public:
    enum class State { unloaded, loading, loaded, failed };

    const std::string& uri() const { return uri_; }
    State state() const { return state_; }
    bool loaded() const { return state_ == State::loaded; }
    bool finished() const { return state_ == State::loaded || state_ == State::failed; }
    void startLoad(); // in the background
    void load();      // now
    void unload();

    int width(); // loads the picture when needed
    int height();

    // An empty texture (a glyph atlas) is written to directly. evLost tells that its content is gone.
    void clear(int x, int y, int w, int h);
    void write(int x, int y, const Bitmap& bitmap);
    Event<> evLost;

    ~Texture();

private:
    friend class Textures;
    friend class Canvas;
    Texture() = default;
    std::string uri_;
    State state_ = State::unloaded;
    int width_ = 0, height_ = 0;
    unsigned id_ = 0;
    bool mipmaps_ = false;
    struct Pending;
    std::shared_ptr<Pending> pending_;
};
using TexturePtr = std::shared_ptr<Texture>;

class Textures {
public:
    Textures();
    ~Textures();

    TexturePtr get(std::string_view uri, bool mipmaps = false);
    TexturePtr empty(int width, int height);
    // Uploads what background threads have decoded; called once a frame.
    void update();
    void contextLost();

    // For the developer tools: URI, bytes, loaded or unloaded.
    Event<const std::string&, size_t, bool> evResource;

private:
    friend class Texture;
    std::map<std::string, std::weak_ptr<Texture>, std::less<>> textures_;
    std::vector<std::weak_ptr<Texture>> empties_;
    struct Worker;
    std::unique_ptr<Worker> worker_;
};

Bitmap decodePicture(std::string_view bytes, std::string& error); // PNG, JPEG, BMP
std::string encodePng(const Bitmap& bitmap);
