#include "host/Host.h"

#include <fmt/format.h>

#include <chrono>
#include <cmath>
#include <thread>

#include "host/Device.h"
#include "host/Pace.h"
#include "host/print.h"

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
    if (!options.display.window) return;
    auto file = app.get<Files>().read("res://prelauncher/prelauncher_2.png");
    if (auto icon = decodePicture(file ? *file : "")) app.get<Display>().setIcon(*icon);
}

void Host::step() {
    Loop& loop = app_.get<Loop>();
    loop.moveClock();
    app_.get<Input>().dispatch(loop.now());
    loop.runAgents();
}

void Host::draw(bool isSeen) {
    Loop& loop = app_.get<Loop>();
    guarded(loop, "the loading of pictures", [this] { app_.get<Textures>().update(); });
    if (isSeen) app_.get<Display>().drawFrame();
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
    constexpr double asleep = 1; // after so long the program has missed something, whatever the system tells
    double last = device::clock();
    Pace pace;
    bool shown = false, paused = false;
    Input& input = app_.get<Input>();
    const Listener pause = input.evPause.add([&] { paused = true; });
    const Listener resume = input.evResume.add([&] { paused = false; });
    while (!exiting_) {
        if (!app_.get<Display>().pollWindow(input)) exit();
        const double now = device::clock(), passed = now - std::exchange(last, now);
        if (passed > asleep && !paused) {
            input.cancelTouches(); // who let go meanwhile didn't see at what
            guarded(app_.get<Loop>(), "resume", [&] { input.evResume(); });
        }
        int steps = pace.steps(passed / Loop::step);
        if (steps == 0) {
            std::this_thread::sleep_for(std::chrono::duration<double>(pace.untilNext() * Loop::step));
            continue;
        }
        for (; steps > 0 && !exiting_; --steps) step();
        draw(!paused); // a minimised window would cost as much as one that is seen
        if (!std::exchange(shown, true)) print("first picture after {:.2f} s\n", device::processAge());
    }
    return code_;
}

void Host::exit(int code) {
    if (!std::exchange(exiting_, true)) code_ = code;
}
