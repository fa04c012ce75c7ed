#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "host/Geometry.h"
#include "host/Texture.h"

// The numbers are OpenGL's, which documents use too.
enum class Factor {
    zero = 0,
    one = 1,
    srcColor = 768,
    invSrcColor,
    srcAlpha,
    invSrcAlpha,
    dstAlpha,
    invDstAlpha,
    dstColor,
    invDstColor,
    srcAlphaSaturate
};
std::optional<Factor> factorOf(int number); // nothing for a number that names none
struct Blend {
    Factor src = Factor::one, dst = Factor::invSrcAlpha;
    bool operator==(const Blend&) const = default;
};

// A fragment program for single pictures (the balls, the wave background), with named parameters.
class Technique;
using TechniquePtr = std::shared_ptr<Technique>;

// Immediate drawing, batched. Everything is premultiplied; colours multiply down the stack.
// Texture areas are in texels.
class Canvas {
public:
    Canvas();
    ~Canvas();

    void begin(int viewWidth, int viewHeight, const Matrix& worldToView, Color clear);
    void end();

    // Puts transform, colour and effects back at the end of the block, also when an error passes through.
    class Saved {
    public:
        explicit Saved(Canvas& canvas);
        ~Saved();

    private:
        Canvas& canvas_;
        size_t matrices_, colors_, effects_;
    };

    void pushMatrix();
    void popMatrix();
    void translate(double x, double y);
    void scale(double x, double y);
    void rotate(double radians);
    void apply(const Matrix& matrix);
    void setMatrix(const Matrix& localToView); // in place of the current one
    const Matrix& matrix() const;              // local to view pixels

    void pushColor();
    void popColor();
    void setColor(const Color& color); // multiplies with the colour below on the stack
    const Color& color() const;

    // Effects; what was pushed last is popped first.
    void pushBlend(const Blend& blend);
    void pushSampler(const Sampler& sampler);
    void pushScissor(const Box& local); // nested ones intersect
    void pushTechnique(const TechniquePtr& technique);
    void popBlend() { popEffect(); }
    void popSampler() { popEffect(); }
    void popScissor() { popEffect(); }
    void popTechnique() { popEffect(); }

    struct Corner {
        double x, y, u, v;
    };
    void drawTriangle(Texture& texture, const Corner& a, const Corner& b, const Corner& c);
    void drawRect(Texture& texture, const Box& target, const Box& texels);
    void drawQuad(Texture& texture, const Corner& a, const Corner& b, const Corner& c, const Corner& d);
    void fillRect(const Box& box);
    void outlineRect(const Box& box);
    void fillCircle(double x, double y, double radius);
    void outlineCircle(double x, double y, double radius);
    void line(Point from, Point to, double width = 1);
    void fillView(const Color& color); // the whole view, wherever the transform points

    void flush(); // sends what is batched

    int drawCalls() const;       // of the frame so far
    void setBatching(bool on);   // off: one call a picture, for comparison
    void setUnits(int textures); // that share a call; the canvas chooses what suits the renderer
    void setSending(bool on);    // off: all work but the calls of the graphics driver, for measuring
    void contextLost();          // makes its programs and buffers anew

private:
    void popEffect();
    struct State;
    std::unique_ptr<State> state_;
};

class Technique {
public:
    // The body of a GLSL ES 1.00 program. Declared for it are `varying vec2 uv` (0..1 of the texture),
    // `varying vec4 tint` (premultiplied) and `uniform sampler2D picture`. A broken one is printed once, and
    // its pictures are drawn plain.
    explicit Technique(std::string fragment);
    ~Technique();
    void setMatrix(const std::string& name, const std::array<float, 16>& values);
    void setVector(const std::string& name, float x, float y = 0, float z = 0, float w = 0);
    void setTexture(const std::string& name, TexturePtr texture, Sampler sampler = {});

private:
    friend class Canvas;
    struct State;
    std::unique_ptr<State> state_;
};
