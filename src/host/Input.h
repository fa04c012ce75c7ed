#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "host/Event.h"

enum class TouchKind { down, move, up, cancel }; // cancel: it ends, and the player didn't let go

// Touch points count from 1: the lowest free number. The mouse is point 1.
struct TouchInput {
    int index = 1;
    TouchKind kind = TouchKind::down;
    double x = 0, y = 0; // view pixels
    double time = 0;     // on the frame clock
};

struct KeyInput {
    bool down = true;
    std::string key; // "A", "Left", "F1", "Return" ...
};

// What the player does. A program can do the same, so that tests play the real game: what is sent waits for
// the next frame, like the system's own events.
class Input {
public:
    Event<const TouchInput&> evTouch;
    Event<const KeyInput&> evKey;
    Event<const std::string&> evText; // typed text, for text fields
    Event<> evPause, evResume;        // the system puts the game to the background and back

    // The host's own dialogs and text fields lie above the game: they are asked first, and what they answer
    // true for goes no further.
    std::function<bool(const TouchInput&)> overTouch;
    std::function<bool(const KeyInput&)> overKey;
    std::function<bool(const std::string&)> overText;

    void touch(TouchKind kind, double x, double y, int index = 1);
    void key(std::string key, bool down = true);
    void type(std::string text);
    void cancelTouches(); // the system wants the fingers for something else

    // Hands out what has come in since the last frame, stamped with the frame's time.
    void dispatch(double now);

    // From the window: system finger ids get the lowest free number.
    void finger(long long id, TouchKind kind, double x, double y);

private:
    void handOut(const TouchInput& touch);
    void handOut(const KeyInput& key);
    void handOut(const std::string& text);

    std::vector<std::variant<TouchInput, KeyInput, std::string>> waiting_;
    std::map<long long, int> fingers_;
    std::set<int> down_;
};
