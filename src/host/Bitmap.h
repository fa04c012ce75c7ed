#pragma once

#include <string>
#include <string_view>

#include "host/Result.h"

// Pixels of a decoded picture, premultiplied RGBA, row by row from the top.
struct Bitmap {
    int width = 0, height = 0;
    std::string pixels;

    // Lays another one over it, the brighter value winning; what sticks out is cut off.
    void add(const Bitmap& other, int x, int y);
};

Result<Bitmap> decodePicture(std::string_view bytes); // PNG, JPEG, BMP
std::string encodePng(const Bitmap& bitmap);
