#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "host/Event.h"
#include "host/Own.h"
#include "host/RtAgent.h"
#include "toolkit/gameui/Description.h"
#include "toolkit/gameui/Symbols.h"

namespace gameui {

// Plays the clips of a layout's animation on the widgets of that layout. Starting a clip abandons the one
// before it, whose callback then never comes.
class Action : public Removable {
public:
    Action(RtAgent& agent, ActionDataPtr data, const Symbols& symbols);
    Action(RtAgent& agent, std::string_view uri, const Symbols& symbols); // of the layout document there
    ~Action() override;
    void remove() override;

    // The callback comes when all widgets show the clip's last frame. A name that the layout lacks does
    // nothing at all.
    void playAction(std::string_view name, std::function<void()> callback = {});
    // So many times, or for ever; the hook hears 1 before the first pass, and one more after each.
    void repeatAction(std::string_view name, std::optional<int> times = {},
                      std::function<void()> callback = {}, std::function<void(int pass)> onOncePlayOver = {});
    void finish(); // shows the end of the clip, without its callback
    void cancel(); // stops where it stands, likewise
    void setCurrentFrame(double frame);
    void setFps(double fps);
    void pause() { agent_.pause(); }
    void resume() { agent_.resume(); }
    // Called once, when the clip (of a repeat: the pass) under way has reached its end.
    void waitFinish(std::function<void()> callback);

    Event<int> evFrame; // every frame number that a clip passes, once and in order

private:
    class Track;
    struct Play;
    void start(const Clip& clip, std::function<void()> callback);
    void step(double time);
    void announce(double time);
    void show(double frame);

    RtAgent agent_;
    ActionDataPtr data_;
    std::vector<Track> tracks_;
    double fps_;
    std::shared_ptr<Play> play_;
    Timer worker_, frames_;
    std::optional<double> shown_; // the frame that a play has shown last
    double finish_ = 0;
};

} // namespace gameui
