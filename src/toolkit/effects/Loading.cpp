/*
 * Loads pictures and sounds in batches and reports when they are there. resource sorts a URI by
 * its extension, startLoad and addLoad put the results into a batch, and wait polls them in order
 * on every frame. Loaded textures are held in kept_ until unload.
 */
#include "toolkit/effects/Loading.h"

#include <stdexcept>

#include "host/App.h"
#include "host/Audio.h"
#include "host/RtAgent.h"
#include "toolkit/core/uri.h"

Loading::Resource Loading::resource(const std::string& uri) {
    std::string full = uri::absolute(uri), extension = uri::extension(full);
    if (extension == ".wav" || extension == ".ogg") return {full, nullptr};
    if (extension == ".png" || extension == ".bmp" || extension == ".jpg")
        return {full, the<Textures>().get(full)};
    throw std::logic_error("Unknown extension: " + (extension.empty() ? extension : extension.substr(1)));
}

// Pictures load in the background. A sound is decoded at once, so each has a frame to itself.
bool Loading::ready(Resource& resource) {
    if (resource.texture) return resource.texture->finished();
    // A sound that was prepared counts as ready on the next call, whatever became of it, so the
    // queue cannot stall on it.
    if (resource.started || the<Audio>().loaded(resource.uri)) return true;
    the<Audio>().prepare(resource.uri);
    resource.started = true;
    return false;
}

void Loading::startLoad(const std::vector<std::string>& uris, std::function<void()> done, Each each) {
    auto batch = std::make_shared<Batch>();
    for (auto& uri : uris) batch->push_back(resource(uri));
    batch_ = batch;
    wait(0, std::move(done), std::move(each));
}

void Loading::addLoad(const std::vector<std::string>& uris, std::function<void()> done, Each each) {
    // Needs the batch that startLoad makes. Its callbacks cover only what is added now, from this
    // index on.
    size_t first = batch_->size();
    for (auto& uri : uris) batch_->push_back(resource(uri));
    wait(first, std::move(done), std::move(each));
}

void Loading::wait(size_t first, std::function<void()> done, Each each) {
    for (auto& resource : *batch_) {
        if (!resource.texture) continue;
        resource.texture->startLoad();
        kept_[resource.uri] = resource.texture;
    }
    // The callback must cancel a timer that exists only once everyFrame has returned, hence the
    // shared holder.
    auto timer = std::make_shared<Timer>();
    // The end is fixed now, so a later addLoad on this batch doesn't delay this callback.
    auto next = [=, batch = batch_, at = first, end = batch_->size()](double, double) mutable {
        while (at < end) {
            if (!ready((*batch)[at])) return;
            // The URI is copied because `each` may call addLoad, which grows the batch.
            std::string uri = (*batch)[at++].uri;
            if (each) each(uri);
        }
        timer->cancel();
        if (done) done();
    };
    *timer = RtAgent::root().everyFrame(std::move(next));
}

void Loading::unload(const std::vector<std::string>& uris) {
    for (auto& uri : uris) {
        // An unknown extension throws here, after the URIs before it have been unloaded.
        Resource old = resource(uri);
        if (old.texture)
            old.texture->unload();
        else
            the<Audio>().unload(old.uri);
        kept_.erase(old.uri);
    }
}
