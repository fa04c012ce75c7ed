#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "host/Own.h"
#include "host/Record.h"
#include "toolkit/gameui/Symbols.h"

// Plays what was written by hand, as tables of values by frame, on the widgets of a layout; what an editor
// has written is played by gameui::Action.
//     return {fps = 30, loop = true, {nodename = "img_lamp", setAlpha = {[0] = 0, [10] = 100, [20] = 0}}}
// A track's series: `position` {x, y}; `scale` {x, y} and `setAlpha` in percent; `rotation` {turns, degrees};
// `show`. One that begins at frame 0 goes evenly from key to key; another shows its keys alone.
class FrameTable : public Removable {
public:
    FrameTable(RtAgent& agent, const gameui::Symbols& symbols, const Record& transitions);
    void remove() override { agent_.remove(); }

    // Each tick counts as 0.016 seconds. A track of a widget that isn't there throws.
    void play(std::function<void()> done = {});
    void skip(); // to the end, without the callback
    void pause() { agent_.pause(); }
    void resume() { agent_.resume(); }

private:
    using Apply = void (*)(DisplayNode& target, double x, double y);
    struct Series {
        Apply apply;
        bool isStepped = false;
        std::map<int, Point> keys;
        void show(DisplayNode& target, int frame) const;
    };
    struct Track {
        std::string nodename;
        std::vector<Series> series;
    };
    void show(const std::function<int(const Series&)>& frameOf) const;

    RtAgent agent_;
    gameui::Symbols symbols_;
    std::vector<Track> tracks_;
    double fps_;
    bool loop_;
    int endindex_ = 0;
};
