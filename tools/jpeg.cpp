// Turns a PNG from the standard input into a JPEG on the standard output: large pictures without transparency
// load faster and take a tenth of the room.
#include <cstdio>

#include <jpeglib.h>
#include <png.h>

#include <iostream>
#include <iterator>
#include <vector>

int main() {
    std::string file{std::istreambuf_iterator<char>(std::cin), {}};
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    png_image_begin_read_from_memory(&image, file.data(), file.size());
    image.format = PNG_FORMAT_RGB;
    std::vector<unsigned char> pixels(PNG_IMAGE_SIZE(image));
    png_color black{};
    if (!png_image_finish_read(&image, &black, pixels.data(), 0, nullptr)) {
        std::cerr << image.message << '\n';
        return 1;
    }
    jpeg_compress_struct jpeg;
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    jpeg_stdio_dest(&jpeg, stdout);
    jpeg.image_width = image.width;
    jpeg.image_height = image.height;
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, 90, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        JSAMPROW row = &pixels[size_t{3} * image.width * jpeg.next_scanline];
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
}
