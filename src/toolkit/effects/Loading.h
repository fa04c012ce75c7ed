#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/Texture.h"

// Loads pictures (png, bmp, jpg) and sounds (wav, ogg) without blocking the frames:
//     the<Loading>().startLoad(files, [this] { enter(); });
// What is loaded stays until somebody unloads it. A broken file counts as loaded; the output names it.
class Loading {
public:
    using Each = std::function<void(const std::string& uri)>; // in the order of the list

    // A new batch. Calls back in a later frame, never at once. An unknown extension throws; nothing starts.
    void startLoad(const std::vector<std::string>& uris, std::function<void()> done = {}, Each each = {});
    // More for the batch; waits for these alone.
    void addLoad(const std::vector<std::string>& uris, std::function<void()> done = {}, Each each = {});
    void unload(const std::vector<std::string>& uris);

private:
    struct Resource {
        std::string uri;
        TexturePtr texture; // none: a sound
        bool started = false;
    };
    using Batch = std::vector<Resource>;

    static Resource resource(const std::string& uri);
    static bool ready(Resource& resource);
    void wait(size_t first, std::function<void()> done, Each each);

    std::shared_ptr<Batch> batch_ = std::make_shared<Batch>();
    std::map<std::string, TexturePtr> kept_; // until they are unloaded
};
