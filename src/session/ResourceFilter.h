#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/Files.h"

// Says which file stands behind a name: a chain of filters turns the name into candidates, and the first that
// exists is opened. So files of the update cache replace shipped ones without anybody knowing.
class ResourceFilter {
public:
    explicit ResourceFilter(Files& files); // from now on the files' own filter

    using Candidate = Files::Found;
    using Filter = std::function<std::vector<Candidate>(const std::vector<Candidate>&)>;

    // In the order in which they were added; a filter added under a name that is there takes its place.
    void addFilter(const std::string& name, Filter filter);
    void removeFilter(const std::string& name);

    std::vector<Candidate> filter(std::string_view uri) const;
    Files::Found find(std::string_view uri) const;

    // Variants of a picture for finer screens, by the suffix of their names: nearest to `contentScale` first.
    void setContentScaleSuffixFilter(std::map<std::string, double> scales,
                                     std::function<double()> contentScale);
    // Variants in a folder named after the device's language.
    void setLocaleSubdirFilter();
    // Copies in the update cache.
    void setUpdateCacheFilter();

private:
    Files& files_;
    std::vector<std::pair<std::string, Filter>> filters_;
};
