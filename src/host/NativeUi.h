#pragma once

#include <functional>
#include <memory>
#include <string>

#include "host/Geometry.h"
#include "host/Own.h"

// The system's own dialogs, over a running loop and above every stage; usable while the game's input is
// locked. On systems that have none, the host draws them in the game's style.
class NativeUi {
public:
    NativeUi();
    ~NativeUi();

    void confirm(std::string message, std::string title, std::string button, std::function<void()> done = {});
    void confirmCancel(std::string message, std::string title, std::string yes, std::string no,
                       std::function<void(bool yes)> done);

    // The dialog on the screen, for tests: empty message when there is none; answer 0 presses the first
    // button.
    std::string message() const;
    void answer(int button);

private:
    struct State;
    std::unique_ptr<State> state_;
    friend class TextField;
};

// A single-line text field over the view, placed in view pixels.
class TextField : public Removable {
public:
    struct Style {
        double fontSize = 24;
        Color text, background{0, 0, 0, 0};
    };
    TextField(const Box& place, const Style& style);
    ~TextField() override;
    void setHint(std::string hint, Color color = {0.62, 0.69, 0.72, 1});
    void setPassword(bool on); // masks what is typed
    void setText(std::string text);
    std::string getText() const;
    void focus();
    void remove() override;

private:
    struct State;
    std::shared_ptr<State> state_;
};
