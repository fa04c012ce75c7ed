#pragma once

#include <cstdlib>
#include <functional>
#include <string>

#include "host/Display.h"
#include "host/Texture.h"
#include "support/AppTest.h"

// A test that draws into a small view without a window, and looks at the pixels.
class DisplayTest : public AppTest {
protected:
    Display& display = app.add<Display>(Display::Options{"test", 200, 100, false});
    Textures& textures = app.add<Textures>();
    Bitmap seen; // the last frame

    void draw() {
        display.drawFrame();
        seen = display.readPixels();
    }
    void draw(std::function<void(Canvas&)> function) {
        Listener listener = display.evDraw.add(std::move(function));
        draw();
    }
    // 0xRRGGBB, each part right to 2 of 255.
    void expectPixel(int x, int y, int color) {
        auto* pixel =
            reinterpret_cast<const unsigned char*>(&seen.pixels.at((size_t(y) * seen.width + x) * 4));
        bool near = true;
        for (int i = 0; i < 3; ++i) near &= std::abs(pixel[i] - (color >> (16 - 8 * i) & 255)) <= 2;
        char found[8];
        std::snprintf(found, sizeof found, "%02x%02x%02x", pixel[0], pixel[1], pixel[2]);
        char wanted[8];
        std::snprintf(wanted, sizeof wanted, "%06x", color);
        EXPECT_TRUE(near) << "at " << x << ", " << y << ": " << found << " in place of " << wanted;
    }
    // For the eye.
    void save(const std::string& name) { EXPECT_TRUE(display.savePng(SCREENS_DIR "/" + name + ".png")); }

    // 0xRRGGBB a pixel, opaque.
    TexturePtr texture(int width, int height, std::initializer_list<int> colors) {
        Bitmap bitmap{width, height, {}};
        for (int color : colors) bitmap.pixels += {char(color >> 16), char(color >> 8), char(color), '\xff'};
        TexturePtr texture = textures.empty(width, height);
        texture->write(0, 0, bitmap);
        return texture;
    }
};
