#pragma once

#include <memory>
#include <string>

#include "host/Geometry.h"
#include "host/Own.h"

class Canvas;
class PlainText;

// A single-line text field over the view, placed in view pixels. When the window changes, it stays over the
// same part of the game.
class TextField : public Removable {
public:
    struct Style {
        double fontSize = 24; // view pixels
        Color text, background{0, 0, 0, 0};
    };
    TextField(const Box& place, const Style& style);
    ~TextField() override;
    // On this screen, as `NativeUi::coverFields` has answered it, not on the uppermost one.
    void standOn(const std::shared_ptr<void>& screen) { cover_ = screen; }
    void setHint(std::string hint, Color color = {0.62, 0.69, 0.72, 1});
    void setPassword(bool on); // masks what is typed
    void setText(std::string text);
    std::string getText() const;
    void focus();
    bool focused() const { return focused_; }
    void remove() override;

private:
    friend class NativeUi;
    void draw(Canvas& canvas);
    void touch(double x); // puts the cursor there
    void key(const std::string& key);
    void type(const std::string& text);
    double widthBefore(size_t position) const;
    std::u32string shown() const;
    Matrix moved() const; // from the view that it was made for to the one of now

    Box place_;
    std::weak_ptr<void> cover_; // the screen that it stands on: one that comes later hides it
    Size view_;
    double scale_;
    Style style_;
    std::u32string text_;
    size_t cursor_ = 0;
    double scrolled_ = 0;
    bool password_ = false, focused_ = false;
    std::unique_ptr<PlainText> textPicture_, hintPicture_;
};
