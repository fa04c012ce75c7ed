#pragma once

#include <memory>
#include <string>

#include "host/Canvas.h"
#include "host/Event.h"
#include "host/Geometry.h"

class Input;

// The window (or, without a display, the same renderer without one) and its frames.
class Display {
public:
    struct Options {
        std::string title = "八球俱乐部";
        int width = 1136, height = 640;
        bool window = true; // false: offscreen
    };
    explicit Display(const Options& options);
    ~Display();

    // The view is what the screen has, in pixels; the content is the game's own area, fitted into its middle.
    Size view() const { return view_; }
    Size content() const { return content_; }
    void setContent(double width, double height) { content_ = {width, height}; }
    void resize(int width, int height);
    void setIcon(const Bitmap& picture);
    // Where the player types, in view pixels: beside it the system lists the characters to choose from.
    void setTypingPlace(const Box& place);

    double contentPerPixel() const { return 1 / pixelsPerContent(); }
    double pixelsPerContent() const;
    Point screenToContent(Point screen) const;
    Point contentToScreen(Point content) const;
    // Where the game is seen and touched, in content units: what waits beside the content is not.
    Box shown() const;

    // The per-frame draw entry: listeners draw from the bottom to the top, in content units.
    Event<Canvas&> evDraw;
    // Above everything, in view pixels: the host's own dialogs and text fields.
    Event<Canvas&> evOverlay;

    void drawFrame();
    // Reads the last frame and writes it as a PNG file.
    bool savePng(const std::string& path);
    Bitmap readPixels();

    Canvas& canvas() { return canvas_; }
    void loseContext(); // for tests and for systems that drop it: everything is back on the next frame
    Event<> evContextLost;

    // The window's events go to Input; false when the player has closed it.
    bool pollWindow(Input& input);

private:
    void render();
    void contextLost();
    struct Window;
    std::unique_ptr<Window> window_;
    Size view_, content_;
    Canvas canvas_;
};
