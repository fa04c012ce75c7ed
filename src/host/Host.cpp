#include "host/Host.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

#include "host/Device.h"

namespace {

template <class Part, class... Args>
void need(App& app, Args&&... args) {
    if (!app.find<Part>()) app.add<Part>(std::forward<Args>(args)...);
}

} // namespace

Host::Host(App& app, const Options& options) : app_(app) {
    need<Loop>(app);
    need<Files>(app, options.resources, options.data);
    need<Display>(app, options.display);
    need<Textures>(app);
    need<Input>(app);
    need<Audio>(app, !options.display.window);
    need<NativeUi>(app);
}

void Host::step() {
    Loop& loop = app_.get<Loop>();
    loop.moveClock();
    app_.get<Input>().dispatch(loop.now());
    loop.runAgents();
}

void Host::draw() {
    Loop& loop = app_.get<Loop>();
    app_.get<Textures>().update();
    guarded(loop, "drawing", [this] { app_.get<Display>().drawFrame(); });
    loop.freeBuried();
}

void Host::frame() {
    step();
    draw();
}

void Host::play(double seconds) {
    for (long frames = std::lround(seconds / Loop::step); frames > 0 && !exiting_; --frames) frame();
}

int Host::run() {
    using Clock = std::chrono::steady_clock;
    auto last = Clock::now();
    double due = 1; // steps that the game's time lags behind the wall clock
    bool shown = false;
    while (!exiting_) {
        if (!app_.get<Display>().pollWindow(app_.get<Input>())) exit();
        auto now = Clock::now();
        double passed = std::chrono::duration<double>(now - last).count() / Loop::step;
        last = now;
        // A display of 60 pictures a second isn't quite regular: without this some would show two steps,
        // others none.
        if (double whole = std::round(passed); whole >= 1 && std::abs(passed - whole) < 0.2) passed = whole;
        due = std::min(due + passed, 5.0); // after a long stop the game goes on where it was
        if (due < 0.99) {
            std::this_thread::sleep_for(std::chrono::duration<double>((1 - due) * Loop::step));
            continue;
        }
        for (; due >= 0.99 && !exiting_; --due) step();
        draw();
        if (!std::exchange(shown, true)) fmt::print("first picture after {:.2f} s\n", device::processAge());
    }
    return code_;
}

void Host::exit(int code) {
    if (!std::exchange(exiting_, true)) code_ = code;
}
