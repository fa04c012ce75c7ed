/*
 * Resolves each address to a picture or a sound and then polls the batch from the root agent,
 * frame by frame, until the last one is ready. The batch and the position in it live in the frame
 * callback, so several batches run side by side. Kept holds the pictures beyond their batch until
 * unload().
 */
#include "toolkit/effects/loading.h"

#include <map>
#include <memory>
#include <stdexcept>

#include "host/App.h"
#include "host/Audio.h"
#include "host/RtAgent.h"
#include "host/Texture.h"
#include "toolkit/core/uri.h"

namespace loading {
namespace {

struct Resource {
    std::string uri;
    TexturePtr texture; // none: a sound
    bool started = false;

    // Pictures load in the background; one that is freed meanwhile holds up nobody. A sound is decoded at
    // once, so each has a frame to itself.
    bool ready() {
        if (texture) return !texture->loading();
        if (started || the<Audio>().loaded(uri)) return true;
        the<Audio>().prepare(uri);
        // The next call passes whatever became of the sound, so a broken one holds up nobody.
        started = true;
        return false;
    }
};

// What stays loaded until somebody unloads it.
struct Kept {
    std::map<std::string, TexturePtr> textures;
};

Resource resource(const std::string& uri) {
    std::string full = uri::absolute(uri), extension = uri::extension(full);
    if (extension == ".wav" || extension == ".ogg") return {full, nullptr};
    if (extension == ".png" || extension == ".bmp" || extension == ".jpg")
        return {full, the<Textures>().get(full)};
    throw std::logic_error("Unknown extension: " + (extension.empty() ? extension : extension.substr(1)));
}

} // namespace

void startLoad(const std::vector<std::string>& uris, std::function<void()> done, Each each) {
    std::vector<Resource> batch;
    // The whole list is resolved before anything starts, so an unknown extension throws with
    // nothing begun.
    for (auto& uri : uris) batch.push_back(resource(uri));
    for (auto& resource : batch) {
        if (!resource.texture) continue;
        resource.texture->startLoad();
        theOrNew<Kept>().textures[resource.uri] = resource.texture;
    }
    auto timer = std::make_shared<Timer>();
    // `at` lasts from frame to frame. A slow picture also holds back the reports of those behind
    // it.
    auto next = [=, batch = std::move(batch), at = size_t(0)](double, double) mutable {
        while (at < batch.size()) {
            if (!batch[at].ready()) return;
            std::string uri = batch[at++].uri;
            if (each) each(uri);
        }
        // Without this `done` would be called again in each frame.
        timer->cancel();
        if (done) done();
    };
    *timer = RtAgent::root().everyFrame(std::move(next));
}

void unload(const std::vector<std::string>& uris) {
    for (auto& uri : uris) {
        Resource old = resource(uri);
        if (old.texture)
            old.texture->unload();
        else
            the<Audio>().unload(old.uri);
        theOrNew<Kept>().textures.erase(old.uri);
    }
}

} // namespace loading
