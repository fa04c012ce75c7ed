/*
 * Starts single loads and lists their URIs in a shared object made on first use, so that whatever
 * is still listed can be unloaded in one call. A URI loaded twice is listed once.
 */
#include "shell/hotLoading.h"

#include <algorithm>
#include <cstdio>
#include <utility>
#include <vector>

#include "host/App.h"
#include "toolkit/effects/loading.h"

namespace {
struct Loaded {
    std::vector<std::string> uris;
};
} // namespace

namespace hotLoading {

void loadOneRes(const std::string& uri, std::function<void()> done) {
    std::printf("==============uri: %s\n", uri.c_str());
    loading::addLoad({uri}, std::move(done));
    auto& uris = theOrNew<Loaded>().uris;
    if (std::find(uris.begin(), uris.end(), uri) == uris.end()) uris.push_back(uri);
}

void releaseOneRes(const std::string& uri) {
    loading::unload({uri});
    std::erase(theOrNew<Loaded>().uris, uri);
}

void releaseloadedAllRes() {
    // The list is emptied as its content is handed over, so a URI is not unloaded again by the
    // next call.
    loading::unload(std::exchange(theOrNew<Loaded>().uris, {}));
}

} // namespace hotLoading
