#pragma once

#include <filesystem>
#include <string>

#include "host/App.h"
#include "host/Audio.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/Input.h"
#include "host/Loop.h"
#include "host/NativeUi.h"
#include "host/Texture.h"

// Adds the parts of the host that an App lacks (Loop, Files, Display, Textures, Input, Audio, NativeUi) and
// runs the frames: input, listeners and timers, drawing, freeing.
//     App app;
//     Host& host = app.add<Host>(app, Host::Options{});
class Host {
public:
    struct Options {
        Display::Options display = {};
        std::filesystem::path resources = {}, data = {}; // empty: the usual places
    };
    Host(App& app, const Options& options);

    // One frame of exactly one step, driven by hand: for tests and for run().
    void frame();
    // Frames for that many seconds of the game's time.
    void play(double seconds);
    // Frames at 60 steps a second of the wall clock until somebody exits; gives the exit code.
    int run();
    void exit(int code = 0);
    bool exiting() const { return exiting_; }

private:
    void step();
    void draw(bool isSeen = true);

    App& app_;
    bool exiting_ = false;
    int code_ = 0;
};
