#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "host/DisplayNode.h"
#include "host/Event.h"
#include "host/FontFace.h"
#include "host/RtAgent.h"

// Pictures share one anchor rule: (0, 0) is the centre, (-0.5, -0.5) the top left corner, (0.5, 0.5) the
// bottom right one; that point lies on the node's origin.
class Picture : public DisplayNode {
public:
    virtual void setAnchor(double ax, double ay) { ax_ = ax, ay_ = ay; }
    Point getAnchor() const { return {ax_, ay_}; }
    virtual Size getSize() const = 0;

protected:
    Box box() const; // of getSize, anchored
    double ax_ = 0, ay_ = 0;
};

// A whole picture file.
class Image : public Picture {
public:
    explicit Image(std::string_view uri);
    explicit Image(TexturePtr texture);
    void setSize(double w, double h); // without it, the texture's own
    void setFlip(bool x, bool y);
    Size getSize() const override;
    void draw(Canvas& canvas) override;

private:
    TexturePtr texture_;
    std::optional<Size> size_;
    bool flipx_ = false, flipy_ = false;
};

// How a texture area is turned when drawn: flips first, then the exchange of x and y. A sheet's frame that
// was packed turned by 90 degrees has flipU | transpose.
enum Orientation { upright = 0, flipU = 1, flipV = 2, transpose = 4 };

// A part of a texture.
class ImageRect : public Picture {
public:
    ImageRect(TexturePtr texture, const Box& texels, int orientation = upright);
    void setArea(const Box& texels, int orientation = upright);
    void setFlip(bool x, bool y); // as seen on the screen
    Size getSize() const override;
    void draw(Canvas& canvas) override;

private:
    TexturePtr texture_;
    Box texels_;
    int orientation_;
    bool flipx_ = false, flipy_ = false;
};

// The frames of a sprite sheet, by action.
struct SpriteSet {
    struct Frame {
        TexturePtr texture;
        Box texels;
        int orientation = upright;
        Point offset; // of the frame's centre from the centre of the untrimmed picture
        Size size;    // of the untrimmed picture
    };
    struct Action {
        std::string name;
        std::vector<Frame> frames;
        double frameTime = 0.1;
    };
    std::vector<Action> actions;
    bool standsIn = false; // for a missing sheet: its one action answers to every name
    const Action* find(std::string_view name) const;
};
using SpriteSetPtr = std::shared_ptr<const SpriteSet>;

// Plays actions of a sprite sheet on the clock of its agent.
class Sprite : public Picture {
public:
    Sprite(SpriteSetPtr set, std::string_view action, RtAgent& agent);
    bool changeAction(std::string_view action); // loops; false: no such action
    bool playAction(std::string_view action,
                    std::function<void()> finished = {}); // once, then back to the loop
    void setFlip(bool x, bool y);
    Size getSize() const override;
    const SpriteSet::Frame* frame() const; // the one shown now
    void draw(Canvas& canvas) override;

private:
    void start(const SpriteSet::Action* action);
    SpriteSetPtr set_;
    const SpriteSet::Action *loop_ = nullptr, *now_ = nullptr;
    RtAgent agent_;
    Timer end_; // of an action that plays once
    double started_ = 0;
    bool flipx_ = false, flipy_ = false;
};

// A picture that the program paints itself; it survives a lost context.
class Painting : public Picture {
public:
    explicit Painting(Bitmap bitmap = {}) { paint(std::move(bitmap)); }
    void paint(Bitmap bitmap);
    Size getSize() const override { return {double(bitmap_.width), double(bitmap_.height)}; }
    void draw(Canvas& canvas) override;

private:
    Bitmap bitmap_;
    TexturePtr texture_;
};

// Plain text in the host's own font, for the developer tools and the host's own dialogs.
class PlainText : public Painting {
public:
    static constexpr const char* font = "res://launcher/fnt/font_sys.ttf";

    // With a wrap width, lines break before the word or Chinese character that would pass it.
    PlainText(std::string text, int size, Color color = {}, double wrap = 0);
    void setText(std::string text);
    void setTextColor(const Color& color) { textColor_ = color; }
    void draw(Canvas& canvas) override;

    static double width(std::string_view text, int size); // of one line

private:
    std::string text_;
    int size_;
    Color textColor_;
    double wrap_;
};
