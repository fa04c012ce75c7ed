/*
 * Reads keyframes from a record into tracks of series, then applies them to widgets as time
 * passes. The constructor pairs each kind of value with a function that sets it on a node. play
 * turns ticks into a frame number and skip picks each series' last key; both go through show,
 * which looks the widgets up by name every time.
 */
#include "toolkit/effects/FrameTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "toolkit/gameui/UIBase.h"

namespace {

constexpr double tick = 0.016;

// By frame, from 0 on. What is no pair is one number.
std::map<int, Point> keysOf(const Record& series) {
    std::map<int, Point> keys;
    auto add = [&keys](int frame, const Record& value) {
        const bool isPair = value.isTable();
        keys[frame] = {isPair ? value[1].number() : value.number(value.flag()), value[2].number()};
    };
    // List items are frames 1, 2 and so on, so frame 0 needs an explicit key. Explicit keys come
    // second and replace an item of the same frame; negative and non-numeric ones are ignored.
    for (size_t i = 0; i < series.size(); ++i) add(int(i) + 1, series.items()[i]);
    for (const Record::Field& field : series.fields())
        if (const double* frame = std::get_if<double>(&field.key); frame && *frame >= 0)
            add(int(*frame), field.value);
    return keys;
}

} // namespace

FrameTable::FrameTable(RtAgent& agent, const gameui::Symbols& symbols, const Record& transitions)
    : agent_(agent, "frame table"),
      symbols_(symbols),
      fps_(transitions["fps"].number()),
      loop_(transitions["loop"].flag()) {
    const std::pair<const char*, Apply> kinds[] = {
        {"position", [](DisplayNode& target, double x, double y) { target.setPosition(x, y); }},
        {"scale", [](DisplayNode& target, double x, double y) { target.setScale(x / 100, y / 100); }},
        {"rotation",
         [](DisplayNode& target, double turns, double degrees) {
             // Whole turns and degrees add up: {1, 90} is 1.25 turns, or 2.5 pi.
             target.rotation = (turns + degrees / 360) * 2 * std::numbers::pi;
         }},
        {"setAlpha", [](DisplayNode& target, double alpha, double) { target.setAlpha(alpha / 100); }},
        {"show", [](DisplayNode& target, double shown, double) { target.setVisible(shown != 0); }}};
    for (const Record& record : transitions.items()) {
        Track& track = tracks_.emplace_back(Track{record["nodename"].text(), {}});
        for (auto& [kind, apply] : kinds) {
            Series series{apply, kind == std::string("show"), keysOf(record[kind])};
            // Series without keys are dropped, so skip can rely on a last key.
            if (series.keys.empty()) continue;
            endindex_ = std::max(endindex_, series.keys.rbegin()->first);
            track.series.push_back(std::move(series));
        }
    }
}

void FrameTable::Series::show(DisplayNode& target, int frame) const {
    const auto next = keys.lower_bound(frame);
    // Past its last key a series leaves the target as it is.
    if (next == keys.end()) return;
    if (next->first == frame) return apply(target, next->second.x, next->second.y);
    // With a key at 0, a frame that matched no key has one before it, which makes std::prev valid.
    if (!keys.contains(0)) return;
    const auto& [before, from] = *std::prev(next);
    // Between keys {0: 0} and {10: 100}, frame 4 gives 0.4 and so 40. A stepped series holds the
    // earlier value until the next key.
    const double part = isStepped ? 0 : double(frame - before) / (next->first - before);
    apply(target, std::lerp(from.x, next->second.x, part), std::lerp(from.y, next->second.y, part));
}

void FrameTable::show(const std::function<int(const Series&)>& frameOf) const {
    for (const Track& track : tracks_) {
        UIBase* target = symbols_.find(track.nodename);
        if (!target) throw std::logic_error(track.nodename + "为 nil");
        for (const Series& series : track.series) series.show(*target->getNode(), frameOf(series));
    }
}

void FrameTable::play(std::function<void()> done) {
    agent_.clear();
    agent_.everyFrame([this, done = std::move(done), time = 0.0](double, double) mutable {
        time += tick;
        const int frame = int(time * fps_);
        // The remainder wraps a loop: with a last frame of 20, frame 21 shows 0 again. Without a
        // loop the frame is at most endindex_ here, so it stays unchanged.
        if (loop_ || frame <= endindex_) return show([&](auto&) { return frame % (endindex_ + 1); });
        agent_.clear();
        agent_.setTimeRatio(1);
        if (done) done();
    });
}

void FrameTable::skip() {
    // Each series jumps to its own last key, which may lie before endindex_.
    show([](const Series& series) { return series.keys.rbegin()->first; });
    agent_.clear();
}
