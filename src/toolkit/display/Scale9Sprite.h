#pragma once

#include <limits>

#include "host/Pictures.h"

// Draws an area of a texture in nine cells, leaving out what lies right of `end`.
void drawScale9(Canvas& canvas, Texture& texture, const Box& area, const Box& cuts, const Box& target,
                double end = std::numeric_limits<double>::infinity());
Box defaultCuts(const Box& area); // around the middle third

// A picture that grows without spoiling its frame: the corners keep their size, the edges stretch one way,
// the centre both. The cuts are counted in texels from the area's top left corner.
class Scale9Sprite : public Picture {
public:
    Scale9Sprite(TexturePtr texture, Size size, std::optional<Box> cuts = {});
    Scale9Sprite(TexturePtr texture, const Box& area, Size size, std::optional<Box> cuts = {});

    void setSize(std::optional<double> w, std::optional<double> h);
    Size getSize() const override { return size_; }
    void draw(Canvas& canvas) override;

private:
    TexturePtr texture_;
    Box area_, cuts_;
    Size size_;
};
