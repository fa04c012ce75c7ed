/*
 * Resolves a resource name to the file to open. The constructor hooks find() into the files,
 * filter() runs the name through the chain, and find() takes the first candidate that exists. Each
 * filter receives the whole output of the one before it, so the order of adding them decides which
 * variant wins. The three setters at the end add the ready-made filters under fixed names.
 */
#include "session/ResourceFilter.h"

#include <algorithm>
#include <cmath>

#include "host/Device.h"
#include "toolkit/core/uri.h"

ResourceFilter::ResourceFilter(Files& files) : files_(files) {
    // The lambda keeps a pointer to this object, which must therefore outlive the use of the
    // filter.
    files.setFilter([this](std::string_view uri) { return find(uri); });
}

void ResourceFilter::addFilter(const std::string& name, Filter filter) {
    for (auto& [known, old] : filters_) {
        if (known != name) continue;
        // Replaced where it stands, so the filter keeps its turn in the chain.
        old = std::move(filter);
        return;
    }
    filters_.emplace_back(name, std::move(filter));
}

void ResourceFilter::removeFilter(const std::string& name) {
    std::erase_if(filters_, [&](auto& entry) { return entry.first == name; });
}

std::vector<ResourceFilter::Candidate> ResourceFilter::filter(std::string_view uri) const {
    std::vector<Candidate> candidates{{std::string(uri), 1}};
    for (auto& [name, filter] : filters_) candidates = filter(candidates);
    return candidates;
}

Files::Found ResourceFilter::find(std::string_view uri) const {
    // A leading '@' means that the name is to be taken as it stands. The check below puts it
    // before each candidate, so one that comes back here isn't filtered again.
    if (uri.starts_with('@')) return {std::string(uri.substr(1)), 0};
    for (auto& candidate : filter(uri))
        if (files_.exists("@" + candidate.uri)) return candidate;
    return {std::string(uri), 0};
}

void ResourceFilter::setContentScaleSuffixFilter(std::map<std::string, double> scales,
                                                 std::function<double()> contentScale) {
    // Keeps the plain name among the candidates; emplace leaves an entry for "" that the caller
    // gave.
    scales.emplace("", 1);
    addFilter("scale", [scales = std::vector<std::pair<std::string, double>>(scales.begin(), scales.end()),
                        contentScale = std::move(contentScale)](const std::vector<Candidate>& incoming) {
        // Sorted anew for each lookup, since contentScale() may have changed. With "" at 1 and
        // "@2x" at 2, a wanted scale of 1.8 puts "@2x" first; at 1.5 both are equally near, and
        // the stable sort leaves "" in front.
        auto nearest = scales;
        double wanted = contentScale();
        std::stable_sort(nearest.begin(), nearest.end(), [&](auto& a, auto& b) {
            return std::abs(a.second - wanted) < std::abs(b.second - wanted);
        });
        std::vector<Candidate> candidates;
        for (auto& candidate : incoming) {
            auto [base, extension] = uri::splitext(candidate.uri);
            for (auto& [suffix, scale] : nearest)
                candidates.push_back({base + suffix + extension, candidate.scale * scale});
        }
        return candidates;
    });
}

void ResourceFilter::setLocaleSubdirFilter() {
    addFilter("locale", [](const std::vector<Candidate>& incoming) {
        std::vector<Candidate> candidates;
        for (auto& candidate : incoming) {
            auto [folder, name] = uri::split(candidate.uri);
            // For the locale "en", "ui/title.png" is looked for as "ui/en/title.png" first and
            // then under its own name.
            candidates.push_back({uri::join({folder, device::locale(), name}), candidate.scale});
            candidates.push_back(candidate);
        }
        return candidates;
    });
}

void ResourceFilter::setUpdateCacheFilter() {
    addFilter("update cache", [](const std::vector<Candidate>& incoming) {
        std::vector<Candidate> candidates;
        for (auto& candidate : incoming) {
            // The copy in the cache comes right before its original, so it wins when it exists.
            candidates.push_back(
                {uri::normjoin({"data://cache", uri::reluri(candidate.uri)}), candidate.scale});
            candidates.push_back(candidate);
        }
        return candidates;
    });
}
