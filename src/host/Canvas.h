#pragma once

#include <memory>
#include <string>
#include <vector>

#include "host/Geometry.h"
#include "host/Texture.h"

enum class Factor {
    zero,
    one,
    srcColor,
    invSrcColor,
    srcAlpha,
    invSrcAlpha,
    dstAlpha,
    invDstAlpha,
    dstColor,
    invDstColor
};
struct Blend {
    Factor src = Factor::one, dst = Factor::invSrcAlpha;
    bool operator==(const Blend&) const = default;
};
struct Sampler {
    bool linear = true, repeat = false;
    bool operator==(const Sampler&) const = default;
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

    // Transform, colour and effects are pushed and popped together by Saved, or one by one.
    void pushMatrix();
    void popMatrix();
    void translate(double x, double y);
    void scale(double x, double y);
    void rotate(double radians);
    void apply(const Matrix& matrix);
    const Matrix& matrix() const;

    void pushColor();
    void popColor();
    void setColor(const Color& color); // multiplies with the colour below on the stack
    const Color& color() const;

    void pushBlend(const Blend& blend);
    void popBlend();
    void pushSampler(const Sampler& sampler);
    void popSampler();
    void pushScissor(const Box& local); // nested ones intersect
    void popScissor();
    void pushTechnique(const TechniquePtr& technique);
    void popTechnique();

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
    void fillTriangle(Point a, Point b, Point c);
    void line(Point from, Point to, double width = 1);

    void flush(); // sends what is batched

    int drawCalls() const;     // of the frame so far
    void setBatching(bool on); // off: one call a picture, for comparison

private:
    struct State;
    std::unique_ptr<State> state_;
};

class Technique {
public:
    // GLSL ES 1.00. The fragment program sees `varying vec2 uv` (0..1 of the texture), `varying vec4 tint`
    // and `uniform sampler2D picture`; the vertex program is the canvas's own when `vertex` is empty.
    Technique(std::string fragment, std::string vertex = {});
    ~Technique();
    void setMatrix(const std::string& name, const float (&values)[16]);
    void setVector(const std::string& name, float x, float y = 0, float z = 0, float w = 0);
    void setTexture(const std::string& name, TexturePtr texture);

private:
    friend class Canvas;
    struct State;
    std::unique_ptr<State> state_;
};
