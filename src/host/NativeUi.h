#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "host/Input.h"
#include "host/TextField.h"

class Canvas;

// The system's own dialogs and text fields, over a running loop and above every stage; usable while the
// game's input is locked. On systems that have none, the host draws them in the game's style.
class NativeUi {
public:
    NativeUi();
    ~NativeUi();

    // Several wait for each other.
    void confirm(std::string message, std::string title, std::string button, std::function<void()> done = {});
    void confirmCancel(std::string message, std::string title, std::string yes, std::string no,
                       std::function<void(bool yes)> done);

    // A screen that comes over the game's text fields hides them for as long as it holds the answer.
    [[nodiscard]] std::shared_ptr<void> coverFields();

    // The dialog on the screen, for tests: empty message when there is none; answer 0 presses the first
    // button.
    std::string message() const;
    void answer(int button);

private:
    friend class TextField;
    struct Dialog;
    void show(std::string message, std::string title, std::vector<std::string> buttons,
              std::function<void(int)> done);
    void draw(Canvas& canvas);
    bool touch(const TouchInput& touch);
    bool press(const TouchInput& touch);
    bool key(const KeyInput& key);
    TextField* focused() const;
    void focus(TextField* field);
    std::shared_ptr<void> topCover();
    bool isSeen(const TextField& field);

    std::deque<std::unique_ptr<Dialog>> dialogs_;
    std::vector<TextField*> fields_;
    std::vector<std::weak_ptr<void>> covers_;
    bool typing_ = false;        // the system's keyboard was asked for
    std::set<int> touches_;      // what began here ends here,
    std::set<std::string> keys_; // and what began in the game ends there
    Listener draw_;
};
