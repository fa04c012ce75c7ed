/*
 * Plays clips of key-framed animation data on the widgets that its timelines name. Each Track ties
 * one timeline to one widget and, for a frame position that may be fractional, blends the
 * neighbouring key frames and sets the one property it drives. Starting a clip sets two timers
 * going: step moves the tracks and calls back at the end, while announce reports whole frames to
 * evFrame. Both work on the current Play, which a new clip replaces, so callbacks may start
 * another clip or remove the animation. Repeating is built on top, by starting the clip again from
 * its own callback.
 */
#include "toolkit/gameui/Action.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "toolkit/gameui/gameui.h"

namespace gameui {

using std::numbers::pi;
using Frame = Timeline::Frame;

// The editor's easing kinds; x and the result run from 0 to 1, apart from what the back kinds overshoot.
static double ease(int kind, double x) {
    switch (kind) {
        case 1:
            return 1 - std::cos(pi * x / 2);
        case 2:
            return std::sin(pi * x / 2);
        case 3:
            return std::sin(pi * (x - 0.5)) / 2 + 0.5;
        case 4:
            return x * x;
        case 5:
            return 1 - (x - 1) * (x - 1);
        case 6:
            return (1 + (x < 0.5 ? -std::sqrt(1 - 2 * x) : std::sqrt(2 * x - 1))) / 2; // steep in the middle
        case 7:
            return x * x * x;
        case 8:
            return (x - 1) * (x - 1) * (x - 1) + 1;
        case 25:
            // Swings back first: about -0.154 at x = 0.25, before it rises to 1.
            return 1.154 * std::sin(2 * pi / 3 * (x + 2)) + 1;
        // Overshoots to 1.154 at x = 0.75 and ends at about 0.9994. The small gap does not stay,
        // as Track::show uses no easing when it stands exactly on a key.
        case 26:
            return 1.154 * std::sin(2 * pi / 3 * x);
        case 27:
            // Does both, more gently: about -0.077 at x = 0.125 and 1.077 at x = 0.875.
            return 0.577 * std::sin(4 * pi / 3 * (x - 0.5)) + 0.5;
        case 28:
            // Two small hops, 0.04 high at x = 0.1 and 0.225 at x = 0.35, then the rise from 0 at
            // x = 0.5 to 1.
            if (x <= 0.2) return -4 * x * (x - 0.2);
            return x <= 0.5 ? -10 * (x - 0.2) * (x - 0.5) : 1 - 4 * (x - 1) * (x - 1);
        case 29:
            // The reverse: reaches 1 at x = 0.5, falls back to 0.775 at x = 0.65 and to 0.96 at x
            // = 0.9, and ends at 1.
            if (x <= 0.5) return 4 * x * x;
            return x <= 0.8 ? 10 * (x - 0.5) * (x - 0.8) + 1 : 4 * (x - 0.8) * (x - 1) + 1;
        default:
            return x;
    }
}

// A timeline with the widget that it drives.
class Action::Track {
public:
    // Keeps a pointer into the animation data, which the Action must hold for as long as the track
    // exists.
    Track(const Timeline& timeline, UIBase& widget) : timeline_(&timeline), widget_(widget.weak()) {}

    void show(double frame) {
        auto widget = widget_.lock();
        auto& frames = timeline_->frames;
        if (!widget || frames.empty()) return;
        // The key frames around the position; exactly on one, and outside all of them, both are the same.
        auto next =
            std::find_if(frames.begin(), frames.end(), [frame](auto& key) { return frame <= key.index; });
        // The search relies on keys sorted by index. Past the last key, that key holds.
        if (next == frames.end()) --next;
        bool between = next != frames.begin() && frame < next->index;
        const Frame& to = *next;
        const Frame& from = between ? *(next - 1) : to;
        // With keys at 10 and 20, frame 15 gives 0.5. The lower bound of 1 prevents a division by
        // zero when both keys are the same.
        double fraction = (frame - from.index) / std::max(1, to.index - from.index);
        // Without a tween the weight is 0, so the values of the earlier key hold until the next
        // one is reached.
        apply(*widget, from, to, between && from.tween ? ease(from.easing, fraction) : 0);
    }

    // The next picture counts as new.
    void restart() { picture_ = nullptr; }

private:
    void apply(UIBase& widget, const Frame& from, const Frame& to, double e) {
        auto between = [e, &from, &to](double Frame::*value) {
            return from.*value * (1 - e) + to.*value * e;
        };
        double x = between(&Frame::x), y = between(&Frame::y);
        switch (timeline_->property) {
            case Timeline::Property::position:
                // The key's y counts upwards from the origin, the widget's downwards, hence the
                // minus.
                return widget.setPosition(timeline_->origin.x + x, timeline_->origin.y - y);
            case Timeline::Property::alpha:
                return widget.setAlpha(between(&Frame::value) / 255);
            case Timeline::Property::scale:
                return widget.setScale(x, y);
            case Timeline::Property::rotationSkew:
                // Degrees become radians, 90 giving pi / 2; the key's y is not used.
                return widget.setRotation(x * 2 * pi / 360);
            case Timeline::Property::anchorPoint:
                return widget.setAnchor(x, y);
            case Timeline::Property::visibleForFrame:
                return widget.setVisible(from.value != 0);
            case Timeline::Property::fileData:
                return showPicture(widget, to);
        }
    }

    void showPicture(UIBase& widget, const Frame& frame) {
        // Remembers the key by its address, so a picture is replaced once and not again on every
        // frame that shows the same key.
        if (frame.texture.type == FileData::Type::none || std::exchange(picture_, &frame) == &frame) return;
        bool image = frame.texture.type == FileData::Type::image;
        PssData data;
        data.type = image ? PssData::Type::image : PssData::Type::sprite;
        data.file = frame.texture;
        widget.replacePresentations("default", data);
    }

    const Timeline* timeline_;
    std::weak_ptr<UIBase> widget_;
    const Frame* picture_ = nullptr;
};

// A clip under way. The frame events count from the call, the widgets from their first tick.
struct Action::Play {
    Clip clip;
    std::function<void()> callback;
    std::optional<double> start{};
    double called = 0;
    int next = 0; // the frame to announce next
};

Action::Action(RtAgent& agent, ActionDataPtr data, const Symbols& symbols)
    : agent_(agent, "action"), data_(std::move(data)), fps_(data_->fps) {
    // Timelines whose widget is not found are left out, so there may be no tracks at all.
    for (auto& timeline : data_->timelines)
        if (UIBase* widget = symbols.find(timeline.nodeName)) tracks_.emplace_back(timeline, *widget);
}

Action::Action(RtAgent& agent, std::string_view uri, const Symbols& symbols)
    : Action(agent, loadFromCache(uri).actionData, symbols) {}

Action::~Action() = default;

void Action::remove() {
    agent_.remove();
    play_.reset();
    tracks_.clear();
    evFrame.clear();
}

void Action::show(double frame) {
    for (auto& track : tracks_) track.show(frame);
}

// An unknown name does nothing, and the callback is not called.
void Action::playAction(std::string_view name, std::function<void()> callback) {
    auto clip = data_->trailers.find(name);
    if (clip != data_->trailers.end()) start(clip->second, std::move(callback));
}

void Action::start(const Clip& clip, std::function<void()> callback) {
    cancel();
    // cancel stops only the widgets, so the announcements of the previous clip must be stopped
    // too. That clip's callback is dropped without a call.
    frames_.cancel();
    auto play = std::make_shared<Play>(Play{clip, std::move(callback)});
    play->called = agent_.time();
    play->next = clip.startIndex;
    play_ = play;
    frames_ = agent_.everyFrame([this](double time, double) { announce(time); });
    // With no widgets to move the clip is over at once, but its frames are still announced over
    // time.
    if (tracks_.empty()) {
        if (play->callback) play->callback();
        return;
    }
    finish_ = clip.endIndex;
    for (auto& track : tracks_) track.restart();
    show(clip.startIndex); // the next picture is drawn before the first tick
    worker_ = agent_.everyFrame([this](double time, double) { step(time); });
}

// Widgets may stand between two frames.
void Action::step(double time) {
    // The copy keeps this play alive while its callback starts another clip, which replaces play_.
    auto play = play_;
    if (!play->start) play->start = time;
    // The first tick shows the start frame. A clip from frame 10 at 30 frames a second stands at
    // 25 half a second later.
    double frame = play->clip.startIndex + (time - *play->start) * fps_;
    bool over = frame > finish_ - 1e-6;
    shown_ = over ? finish_ : frame;
    // Must come before the callback, which may start a clip and put its timer into worker_;
    // cancelling afterwards would stop the new one.
    if (over) worker_.cancel();
    show(*shown_);
    if (over && play->callback) play->callback();
}

void Action::announce(double time) {
    auto play = play_;
    const Clip& clip = play->clip;
    // Binary fractions often miss a whole frame by a hair.
    double passed = std::floor((time - play->called) * data_->fps + 1e-6);
    int frame = static_cast<int>(std::min<double>(clip.endIndex, clip.startIndex + passed));
    if (frame >= clip.endIndex) frames_.cancel();
    // The start frame waits and is announced together with the next. If a slow tick leads from
    // frame 10 to 13, the loop below announces 10, 11, 12 and 13 in order.
    if (frame == clip.startIndex) return;
    // A listener may start another clip, or remove this animation.
    while (play == play_ && play->next <= frame) evFrame(play->next++);
}

void Action::repeatAction(std::string_view name, std::optional<int> times, std::function<void()> callback,
                          std::function<void(int)> onOncePlayOver) {
    auto found = data_->trailers.find(name);
    const Clip* clip = found == data_->trailers.end() ? nullptr : &found->second;
    auto pass = std::make_shared<std::function<void(int)>>();
    // The pass holds itself only weakly; the play that waits for its end holds it.
    *pass = [=, this, self = std::weak_ptr(pass)](int count) {
        // Called as a pass begins, with 1 before the first play. For two times it gets 1, 2 and 3,
        // the last just before `callback`.
        if (onOncePlayOver) onOncePlayOver(count);
        // The listener just called may have removed the animation.
        if (agent_.removed()) return;
        if (times && count > *times) {
            if (callback) callback();
            return;
        }
        if (!clip) return;
        auto again = [pass = self.lock(), count] { (*pass)(count + 1); };
        // With nothing to move a pass takes no time, and an endless repeat must not hang the frame.
        if (tracks_.empty() && !times)
            worker_ = agent_.nextFrame(again);
        else
            start(*clip, again);
    };
    (*pass)(1);
}

// Jumps to the end of a clip under way without calling its callback; the frame announcements go
// on.
void Action::finish() {
    if (!worker_.active()) return;
    worker_.cancel();
    show(finish_);
}

void Action::cancel() {
    worker_.cancel();
}

// Changes the pace of the widgets only, as announce reads the rate from the data. Within a clip it
// applies to all the time since the first tick, so the widgets jump.
void Action::setFps(double fps) {
    fps_ = fps;
}

void Action::setCurrentFrame(double frame) {
    cancel();
    finish_ = frame;
    for (auto& track : tracks_) track.restart();
    show(frame);
}

// Looks every frame whether the widgets have reached the end, and waits while no tick has shown a
// frame yet.
void Action::waitFinish(std::function<void()> callback) {
    auto check = std::make_shared<Timer>();
    *check = agent_.everyFrame([=, this](double, double) {
        if (!shown_ || finish_ > *shown_) return;
        check->cancel();
        callback();
    });
}

} // namespace gameui
