#pragma once

#include <functional>
#include <string>

// Loads and frees single pictures and sounds while a screen stands.
namespace hotLoading {
void loadOneRes(const std::string& uri, std::function<void()> done = {});
void releaseOneRes(const std::string& uri);
void releaseloadedAllRes();
} // namespace hotLoading
