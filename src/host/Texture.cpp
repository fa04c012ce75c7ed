/*
 * Brings pictures into OpenGL textures, at once or by way of a background thread, and frees unused
 * ones when a byte budget is passed. startLoad() queues a job, the Worker reads and decodes it,
 * and Textures::update() uploads finished jobs on its caller's thread, within a limit per frame.
 * load() does the same work directly. Both end in upload(), which adds to the shared byte count
 * what forget() later takes off. OpenGL names given up by unload() wait in dropped_ for the next
 * update().
 */
#include "host/Texture.h"

#include <GLES2/gl2.h>
#include <fmt/format.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <fstream>
#include <iterator>
#include <mutex>
#include <thread>

#include "host/App.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/print.h"

namespace {

// More than this in one frame, and the picture on the screen would stop.
constexpr size_t uploadPerFrame = size_t(3) << 20;

Result<Bitmap> readPicture(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (path.empty() || !file) return Result<Bitmap>::failure("there is no such file");
    return decodePicture(std::string(std::istreambuf_iterator<char>(file), {}));
}

// What an update has put in the place of the shipped one counts only where it can be read.
Result<Bitmap> readPicture(const std::filesystem::path& path, const std::filesystem::path& shipped) {
    auto picture = readPicture(path);
    // When both paths are the same, a failed read is not tried a second time.
    return picture || path == shipped ? picture : readPicture(shipped);
}

std::filesystem::path shippedPath(const std::string& uri) {
    return the<Files>().path(uri.starts_with('@') ? uri : "@" + uri);
}

Bitmap placeholder() {
    const int side = 64;
    Bitmap bitmap{side, side, {}};
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            bool mark = std::abs(x - y) < 4 || std::abs(x + y - side + 1) < 4;
            bool edge = std::min({x, y, side - 1 - x, side - 1 - y}) < 3;
            // The length is given because the bytes contain zeros, at which append would otherwise
            // stop.
            bitmap.pixels.append(mark || edge ? "\xff\x00\xff\xff" : "\x30\x00\x30\xa0", 4);
        }
    return bitmap;
}

} // namespace

// One load on its way, shared by the texture and the worker. The pointer back is weak, so a queued
// job doesn't keep its texture alive. Of these fields the worker writes only the picture.
struct Texture::Pending {
    std::weak_ptr<Texture> texture;
    std::filesystem::path path, shipped;
    Result<Bitmap> picture = Result<Bitmap>::failure("");
};

// One thread that reads and decodes, in the order of asking.
struct Textures::Worker {
    using Job = std::shared_ptr<Texture::Pending>;
    std::mutex mutex;
    std::condition_variable wake;
    std::deque<Job> waiting, done;
    bool stop = false;
    // Declared last, so that the mutex, the condition and the queues exist before run() uses them.
    std::thread thread{[this] { run(); }};

    // Jobs still waiting are dropped, since run() checks stop before the queue. One that is being
    // decoded is finished first, and join() waits for it.
    ~Worker() {
        {
            std::lock_guard lock(mutex);
            stop = true;
        }
        wake.notify_one();
        thread.join();
    }
    void add(Job job) {
        {
            std::lock_guard lock(mutex);
            waiting.push_back(std::move(job));
        }
        wake.notify_one();
    }
    // If it isn't larger than that.
    Job next(size_t room) {
        std::lock_guard lock(mutex);
        if (done.empty()) return {};
        const Result<Bitmap>& picture = done.front()->picture;
        // The job stays at the front for a later frame, so the order is kept. A failed picture
        // passes whatever the room.
        if (picture && picture->pixels.size() > room) return {};
        Job job = std::move(done.front());
        done.pop_front();
        return job;
    }
    void run() {
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return stop || !waiting.empty(); });
            if (stop) return;
            Job job = std::move(waiting.front());
            waiting.pop_front();
            // Reading happens without the lock, so add() and next() don't wait for the disk.
            // Nobody else looks at the picture until the job is in done.
            lock.unlock();
            job->picture = readPicture(job->path, job->shipped);
            lock.lock();
            done.push_back(std::move(job));
        }
    }
};

Texture::~Texture() {
    evLost.clear();
    unload();
}

void Texture::startLoad() {
    // A second call while loading queues nothing, and a failed texture isn't tried again until it
    // has been unloaded.
    if (state_ != State::unloaded || !owner_ || uri_.empty()) return;
    state_ = State::loading;
    pending_ = std::make_shared<Pending>();
    pending_->texture = weak_from_this();
    // Paths are looked up here on the caller's thread; the worker gets by with what the job
    // carries.
    pending_->path = find();
    pending_->shipped = shippedPath(uri_);
    if (!owner_->worker_) owner_->worker_ = std::make_unique<Textures::Worker>();
    owner_->worker_->add(pending_);
}

void Texture::load() {
    // A failed picture has an id too, that of its placeholder, so it isn't read again on each
    // call.
    if (id_ || !owner_) return;
    pending_.reset(); // what the background thread still brings is not needed any more
    if (uri_.empty()) {
        // A texture from Textures::empty() has no file and starts as zero bytes, fully
        // transparent.
        upload(width_, height_, std::string(bytes(), '\0').data());
        state_ = State::loaded;
    } else {
        finish(readPicture(find(), shippedPath(uri_)));
    }
}

std::filesystem::path Texture::find() {
    scale_ = the<Files>().scale(uri_);
    return the<Files>().path(uri_);
}

void Texture::finish(const Result<Bitmap>& picture) {
    pending_.reset();
    state_ = picture ? State::loaded : State::failed;
    // insert() tells whether the URI is new, which limits the message to one for each URI, even
    // after reloads.
    if (!picture && owner_->reported_.insert(uri_).second)
        print(stderr, "picture {}: {}\n", uri_, picture.error());
    const Bitmap& bitmap = picture ? *picture : placeholder();
    // After a failure the texture takes on the placeholder's size and counts its bytes like any
    // other.
    upload(bitmap.width, bitmap.height, bitmap.pixels.data());
    owner_->evResource(uri_, bytes(), true);
}

void Texture::upload(int width, int height, const char* pixels) {
    width_ = width, height_ = height;
    // Counted after the new size is set, because forget() subtracts by the same size: 100 by 50
    // pixels are 20000 bytes both times.
    owner_->bytes_ += bytes();
    glGenTextures(1, &id_);
    glBindTexture(GL_TEXTURE_2D, id_);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    if (mipmaps_) glGenerateMipmap(GL_TEXTURE_2D);
    sampler_ = {true, true}; // not what a new texture has, so that all parameters are set
    sample({});
}

void Texture::sample(const Sampler& sampler) {
    // Nothing is bound when the sampler is unchanged, so a caller can't rely on this texture being
    // bound afterwards. sampler_ has to match what OpenGL holds for this id.
    if (sampler == sampler_) return;
    sampler_ = sampler;
    glBindTexture(GL_TEXTURE_2D, id_);
    GLint smooth = sampler.linear ? GL_LINEAR : GL_NEAREST;
    GLint wrap = sampler.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    // With mipmaps the smaller levels are blended even if linear is off; only the magnifying
    // filter follows it then.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps_ ? GL_LINEAR_MIPMAP_LINEAR : smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

void Texture::unload() {
    pending_.reset();
    if (id_ && owner_) {
        owner_->dropped_.push_back(id_);
        if (!uri_.empty()) owner_->evResource(uri_, bytes(), false);
    }
    forget();
}

// Takes the bytes off the count but keeps width_ and height_: the size can still be asked without
// a load, and load() makes an empty() texture again in its old size.
void Texture::forget() {
    if (id_ && owner_) owner_->bytes_ -= bytes();
    id_ = 0;
    // unload() has cleared pending_ before; contextLost() has not, so a load on its way stays in
    // the loading state and still arrives.
    if (!pending_) state_ = State::unloaded;
}

double Texture::width() {
    if (!width_) load();
    // A variant 200 pixels wide with scale 2 answers 100.
    return width_ / scale_;
}

double Texture::height() {
    if (!height_) load();
    return height_ / scale_;
}

void Texture::clear(int x, int y, int w, int h) {
    write(x, y, {w, h, std::string(size_t(w) * h * 4, '\0')});
}

void Texture::write(int x, int y, const Bitmap& bitmap) {
    // Comes first because an empty() texture may have no id yet, and a picture from a file may not
    // know its size.
    load();
    // What sticks out is cut off, and OpenGL ES 2 has no row length to skip it by.
    int width = std::min(bitmap.width, width_ - x), height = std::min(bitmap.height, height_ - y);
    // What starts left of or above the texture is refused as a whole; only the right and lower
    // edges cut. At x 60 in a texture 64 wide, a bitmap 10 wide keeps 4 columns.
    if (x < 0 || y < 0 || width <= 0 || height <= 0 || !id_) return;
    glBindTexture(GL_TEXTURE_2D, id_);
    const char* pixels = bitmap.pixels.data();
    if (width == bitmap.width)
        glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    else
        for (int row = 0; row < height; ++row)
            glTexSubImage2D(GL_TEXTURE_2D, 0, x, y + row, width, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                            pixels + size_t(row) * bitmap.width * 4);
}

Textures::Textures() {
    if (auto* display = App::current().find<Display>())
        contextLost_ = display->evContextLost.add([this] { contextLost(); });
}

Textures::~Textures() {
    // Joins the thread before the textures are taken apart; finished jobs that were not fetched go
    // with it.
    worker_.reset();
    for (auto& texture : all()) {
        if (texture->id_) glDeleteTextures(1, &texture->id_);
        texture->forget();
        // Others may hold a texture for longer than this object lives. Without an owner it loads
        // nothing and no longer reaches back here. forget() has to run before, as it needs the
        // owner for the count.
        texture->owner_ = nullptr;
    }
    glDeleteTextures(static_cast<GLsizei>(dropped_.size()), dropped_.data());
}

// Strong pointers keep each texture alive while the caller walks the list, even if a listener lets
// go of one meanwhile.
std::vector<TexturePtr> Textures::all() const {
    std::vector<TexturePtr> result;
    for (auto& [uri, texture] : textures_) result.push_back(texture);
    for (auto& weak : empties_)
        if (auto texture = weak.lock()) result.push_back(std::move(texture));
    return result;
}

TexturePtr Textures::get(std::string_view uri, bool mipmaps) {
    auto found = textures_.find(uri);
    if (found == textures_.end()) {
        // The constructor is private, so make_shared can't be used.
        TexturePtr texture(new Texture);
        texture->uri_ = uri;
        texture->owner_ = this;
        found = textures_.emplace(uri, std::move(texture)).first;
    }
    if (mipmaps && !found->second->mipmaps_) {
        // Also cancels a load on its way. Mipmaps stay on from here: a later get() without them
        // doesn't take them away.
        found->second->unload(); // the smaller levels are made when it loads
        found->second->mipmaps_ = true;
    }
    return found->second;
}

// Only a weak pointer is kept, so the texture lives as long as the caller holds it. Its graphics
// memory is made by the first load(), for instance from write().
TexturePtr Textures::empty(int width, int height) {
    TexturePtr texture(new Texture);
    texture->width_ = width, texture->height_ = height;
    texture->owner_ = this;
    std::erase_if(empties_, [](auto& weak) { return weak.expired(); });
    empties_.push_back(texture);
    return texture;
}

void Textures::update() {
    if (!dropped_.empty()) glDeleteTextures(static_cast<GLsizei>(dropped_.size()), dropped_.data());
    dropped_.clear();
    for (size_t uploaded = 0; worker_ && uploaded < uploadPerFrame;) {
        // A large one comes alone.
        auto job = worker_->next(uploaded ? uploadPerFrame - uploaded : std::string::npos);
        if (!job) break;
        auto texture = job->texture.lock();
        // unload() or load() has overtaken this job, or the texture is gone. Its picture is thrown
        // away and costs nothing of the frame's limit.
        if (!texture || texture->pending_ != job) continue;
        texture->finish(job->picture);
        // After 2 MiB, only a picture of up to 1 MiB still follows in this frame. One of 1024 by
        // 1024 takes 4 MiB and ends the loop.
        uploaded += texture->bytes();
    }
    if (bytes_ > budget_) dropUnused();
}

void Textures::dropUnused() {
    std::vector<TexturePtr> unused;
    // A count of one means that only textures_ holds it. Copying the pointer into unused raises
    // the count, so the test has to come before.
    for (auto& [uri, texture] : textures_)
        if (texture.use_count() == 1 && texture->id_) unused.push_back(texture);
    std::sort(unused.begin(), unused.end(), [](auto& a, auto& b) { return a->lastFrame_ < b->lastFrame_; });
    for (auto& texture : unused) {
        // unload() lowers bytes_ at once, so the loop stops as soon as the budget is met; the
        // names themselves are deleted in the next update().
        if (bytes_ <= budget_) return;
        texture->unload();
    }
}

void Textures::contextLost() {
    // These names ended with the context. Deleting them later could hit new textures that were
    // given the same numbers.
    dropped_.clear();
    for (auto& texture : all()) {
        // Noted before forget() clears the id. evLost comes after it, so that a listener can write
        // the content anew straight away.
        bool written = texture->id_ && texture->uri_.empty();
        if (texture->id_ && !written) evResource(texture->uri_, texture->bytes(), false);
        texture->forget();
        if (written) texture->evLost();
    }
}
