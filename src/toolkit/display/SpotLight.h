#pragma once

#include "host/App.h"
#include "host/Display.h"
#include "host/Pictures.h"

// Covers the whole screen with a picture whose border goes on for ever, so that a round hole in a dark one
// lights a single thing:
//     stage->add<SpotLight>(the<Textures>().get("res://image/light.png"))->setPosition(x, y);
// Its anchor lies on the node's place, and the node's scale makes the light larger.
class SpotLight : public Picture {
public:
    explicit SpotLight(TexturePtr texture) : texture_(std::move(texture)) { setSampler(Sampler{}); }

    Size getSize() const override { return the<Display>().content(); }
    void draw(Canvas& canvas) override {
        const Size screen = getSize();
        const Box seen{-x / scalex, -y / scaley, (screen.w - x) / scalex, (screen.h - y) / scaley};
        const double left = (0.5 + ax_) * texture_->width(), top = (0.5 + ay_) * texture_->height();
        canvas.drawRect(*texture_, seen, {seen.l + left, seen.t + top, seen.r + left, seen.b + top});
    }

private:
    TexturePtr texture_;
};
