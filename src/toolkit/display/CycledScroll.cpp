/*
 * Draws a window of a repeating texture; moving the origin scrolls it, as the sampler wraps
 * coordinates beyond the edge.
 */
#include "toolkit/display/CycledScroll.h"

CycledScroll::CycledScroll(TexturePtr texture, Size size, Point origin)
    : texture_(std::move(texture)), size_(size), origin_(origin) {
    setSampler(Sampler{.linear = true, .repeat = true});
}

void CycledScroll::draw(Canvas& canvas) {
    canvas.drawRect(*texture_, box(), {origin_.x, origin_.y, origin_.x + size_.w, origin_.y + size_.h});
}
