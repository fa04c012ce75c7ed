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

// How a texture area is turned when drawn: flips first, then the exchange of x and y.
enum Orientation { upright = 0, flipU = 1, flipV = 2, transpose = 4 };

// A part of a texture.
class ImageRect : public Picture {
public:
    ImageRect(TexturePtr texture, const Box& texels, int orientation = upright);
    void setArea(const Box& texels, int orientation = upright);
    Size getSize() const override;
    void draw(Canvas& canvas) override;

private:
    TexturePtr texture_;
    Box texels_;
    int orientation_;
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
    const SpriteSet::Frame* frame() const;
    void draw(Canvas& canvas) override;

private:
    void start(const SpriteSet::Action* action, std::function<void()> finished);
    SpriteSetPtr set_;
    const SpriteSet::Action *loop_ = nullptr, *now_ = nullptr;
    std::function<void()> finished_;
    RtAgent agent_;
    size_t frame_ = 0;
    bool flipx_ = false, flipy_ = false;
};

// Plain text for the developer tools and the host's own dialogs.
class PlainText : public Picture {
public:
    PlainText(std::string text, int size, Color color = {});
    void setText(std::string text);
    Size getSize() const override;
    void draw(Canvas& canvas) override;

private:
    std::string text_;
    int size_;
    Color textColor_;
};
