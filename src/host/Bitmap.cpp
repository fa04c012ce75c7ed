/*
 * Turns picture files into premultiplied RGBA, and such pixels back into PNG. decodePicture
 * chooses a decoder by the first bytes; each decoder learns the size from the header and refuses
 * an unreasonable one before it makes room for the pixels. PNG and BMP are premultiplied after
 * decoding, while JPEG has no transparency and comes out opaque. Decoders return a reason when
 * they fail, encodePng an empty string.
 */
#include "host/Bitmap.h"

#include <SDL.h>
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstring>

namespace {

constexpr int largestSide = 8192; // no graphics chip that we meet takes more

// Takes long long so that PNG's unsigned sizes and the absolute value of any BMP height fit. The
// limit keeps a picture to 8192 * 8192 * 4 bytes, which is 256 MB.
bool reasonable(long long width, long long height) {
    return width > 0 && height > 0 && width <= largestSide && height <= largestSide;
}

Result<Bitmap> failure(const char* why) {
    return Result<Bitmap>::failure(why);
}

Bitmap blank(int width, int height) {
    return {width, height, std::string(size_t(width) * height * 4, '\0')};
}

void premultiply(Bitmap& bitmap) {
    auto* pixel = reinterpret_cast<unsigned char*>(bitmap.pixels.data());
    for (auto* end = pixel + bitmap.pixels.size(); pixel != end; pixel += 4) {
        unsigned alpha = pixel[3];
        for (int i = 0; i < 3; ++i) {
            // Divides by 255 with rounding, but without a division. 200 at alpha 128: 25600 + 128
            // = 25728, plus 100, shifted by 8, gives 100. At alpha 255 a value stays as it is.
            unsigned product = pixel[i] * alpha + 128;
            pixel[i] = static_cast<unsigned char>((product + (product >> 8)) >> 8);
        }
    }
}

Result<Bitmap> decodePng(std::string_view bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return failure(image.message);
    if (!reasonable(image.width, image.height)) {
        // Needed only on this way out: png_image_finish_read frees the image itself, and so does a
        // failed start.
        png_image_free(&image);
        return failure("the picture is too large");
    }
    // Set after the header is read, which fills in the file's own format. The library then
    // converts whatever the file holds to four bytes a pixel.
    image.format = PNG_FORMAT_RGBA;
    Bitmap bitmap = blank(static_cast<int>(image.width), static_cast<int>(image.height));
    if (!png_image_finish_read(&image, nullptr, bitmap.pixels.data(), 0, nullptr))
        return failure(image.message);
    premultiply(bitmap);
    return bitmap;
}

// The library reports errors by a jump, so nothing between the mark and the jump may have a destructor.
struct Jpeg {
    jpeg_decompress_struct info{};
    jpeg_error_mgr errors{};
    std::jmp_buf fail;
    char message[JMSG_LENGTH_MAX] = "";

    Jpeg() {
        info.err = jpeg_std_error(&errors);
        // The way back from the library's static callbacks to this object.
        info.client_data = this;
        errors.error_exit = [](j_common_ptr common) { stop(common); };
        // Other warnings are passed over, so a slightly damaged picture still decodes; one that
        // ends early is a failure.
        errors.emit_message = [](j_common_ptr common, int) {
            if (common->err->msg_code == JWRN_JPEG_EOF) stop(common); // cut short
        };
    }
    // Works after a failure at any stage, since info starts out zeroed.
    ~Jpeg() { jpeg_destroy_decompress(&info); }

    [[noreturn]] static void stop(j_common_ptr common) {
        auto* self = static_cast<Jpeg*>(common->client_data);
        common->err->format_message(common, self->message);
        std::longjmp(self->fail, 1);
    }
    bool start(std::string_view bytes) {
        // A mark is good only until its function returns, so start() and read() each set their
        // own.
        if (setjmp(fail)) return false;
        jpeg_create_decompress(&info);
        jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
        jpeg_read_header(&info, TRUE);
        // Comes after the header, which sets the defaults. The fourth byte is filled with 255.
        info.out_color_space = JCS_EXT_RGBA;
        return true;
    }
    bool read(char* pixels, size_t rowSize) {
        if (setjmp(fail)) return false;
        jpeg_start_decompress(&info);
        while (info.output_scanline < info.output_height) {
            auto* row = reinterpret_cast<JSAMPROW>(pixels + info.output_scanline * rowSize);
            jpeg_read_scanlines(&info, &row, 1);
        }
        return true;
    }
};

Result<Bitmap> decodeJpeg(std::string_view bytes) {
    Jpeg jpeg;
    if (!jpeg.start(bytes)) return failure(jpeg.message);
    if (!reasonable(jpeg.info.image_width, jpeg.info.image_height))
        return failure("the picture is too large");
    // Made between the two steps, so that no jump passes over its construction.
    Bitmap bitmap = blank(static_cast<int>(jpeg.info.image_width), static_cast<int>(jpeg.info.image_height));
    if (!jpeg.read(bitmap.pixels.data(), size_t(bitmap.width) * 4)) return failure(jpeg.message);
    return bitmap;
}

Result<Bitmap> decodeBmp(std::string_view bytes) {
    // Little-endian, like every machine that the game runs on; a negative height means from the top.
    int32_t size[2];
    // Width and height are four bytes each at offsets 18 and 22, so they end at 26.
    if (bytes.size() < 26) return failure("the file is cut short");
    std::memcpy(size, bytes.data() + 18, sizeof size);
    // Widened first, because the lowest int has no positive counterpart.
    if (!reasonable(size[0], std::abs(static_cast<long long>(size[1]))))
        return failure("the picture is too large");
    SDL_Surface* raw = SDL_LoadBMP_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
    // RGBA32 means this order of bytes in memory on any machine. SDL's rows may be padded, so
    // below they are copied one by one.
    SDL_Surface* surface = raw ? SDL_ConvertSurfaceFormat(raw, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(raw);
    if (!surface) return failure(SDL_GetError());
    Bitmap bitmap = blank(surface->w, surface->h);
    for (int y = 0; y < bitmap.height; ++y)
        std::memcpy(bitmap.pixels.data() + size_t(y) * bitmap.width * 4,
                    static_cast<const char*>(surface->pixels) + size_t(y) * surface->pitch,
                    size_t(bitmap.width) * 4);
    SDL_FreeSurface(surface);
    premultiply(bitmap);
    return bitmap;
}

} // namespace

void Bitmap::add(const Bitmap& other, int x, int y) {
    // The bounds cut off what sticks out: 10 columns laid at x = -3 use columns 3 to 9, which land
    // on 0 to 6.
    for (int row = std::max(0, -y); row < std::min(other.height, height - y); ++row)
        for (int column = std::max(0, -x); column < std::min(other.width, width - x); ++column)
            for (int part = 0; part < 4; ++part) {
                auto value = [part](auto& bitmap, int px, int py) -> auto& {
                    return bitmap.pixels[(size_t(py) * bitmap.width + px) * 4 + part];
                };
                char& mine = value(*this, x + column, y + row);
                char theirs = value(other, column, row);
                // Compared unsigned, since char may be signed and 200 would lose to 100. Taking
                // the larger of each part, alpha included, keeps colors no greater than alpha.
                if (static_cast<unsigned char>(theirs) > static_cast<unsigned char>(mine)) mine = theirs;
            }
}

Result<Bitmap> decodePicture(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG")) return decodePng(bytes);
    if (bytes.starts_with("\xff\xd8")) return decodeJpeg(bytes);
    if (bytes.starts_with("BM")) return decodeBmp(bytes);
    return failure(bytes.empty() ? "the file is empty" : "neither PNG, JPEG nor BMP");
}

std::string encodePng(const Bitmap& bitmap) {
    std::string straight = bitmap.pixels;
    for (size_t i = 0; i + 3 < straight.size(); i += 4) {
        unsigned alpha = static_cast<unsigned char>(straight[i + 3]);
        // Nothing to divide when opaque, and nothing to divide by when alpha is 0.
        if (alpha == 0 || alpha == 255) continue;
        for (size_t c = i; c < i + 3; ++c) {
            // PNG stores colors that aren't multiplied. 100 at alpha 128 becomes (25500 + 64) /
            // 128 = 199. A color greater than its alpha would pass 255, hence the limit below.
            unsigned value = (static_cast<unsigned char>(straight[c]) * 255 + alpha / 2) / alpha;
            straight[c] = static_cast<char>(value < 255 ? value : 255);
        }
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(bitmap.width);
    image.height = static_cast<png_uint_32>(bitmap.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound to make room with. Writing replaces it with the true size, to which the
    // string is then cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string png(size, '\0');
    if (!png_image_write_to_memory(&image, png.data(), &size, 0, straight.data(), 0, nullptr)) return {};
    png.resize(size);
    return png;
}
