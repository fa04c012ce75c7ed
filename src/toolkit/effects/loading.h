#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

// Loads pictures (png, bmp, jpg) and sounds (wav, ogg) without blocking the frames. What is loaded stays
// until somebody unloads it. A broken file counts as loaded, and is named in the output.
namespace loading {

using Each = std::function<void(const std::string& uri)>; // in the order of the list

// Calls back in a later frame, never at once. An unknown extension throws, and nothing starts.
void startLoad(const std::vector<std::string>& uris, std::function<void()> done = {}, Each each = {});
// More, while others are loading: neither waits for the other.
inline void addLoad(const std::vector<std::string>& uris, std::function<void()> done = {}, Each each = {}) {
    startLoad(uris, std::move(done), std::move(each));
}
void unload(const std::vector<std::string>& uris);

} // namespace loading
