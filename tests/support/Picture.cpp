#include "support/Picture.h"

#include <png.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

uint32_t Picture::at(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return 0xFF000000;
    return pixels[static_cast<size_t>(y) * width + x];
}

int Picture::count(uint32_t colour, int tolerance) const {
    const auto near = [&](uint32_t pixel) {
        for (int shift : {0, 8, 16}) {
            const int difference = static_cast<int>(pixel >> shift & 0xFF) - static_cast<int>(colour >> shift & 0xFF);
            if (std::abs(difference) > tolerance) return false;
        }
        return true;
    };
    return static_cast<int>(std::count_if(pixels.begin(), pixels.end(), near));
}

Picture Picture::readPng(const std::string& path) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, path.c_str())) return {};
    image.format = PNG_FORMAT_BGRA;  // 0xAARRGGBB in memory order
    Picture picture{static_cast<int>(image.width), static_cast<int>(image.height), {}};
    picture.pixels.resize(static_cast<size_t>(image.width) * image.height);
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) return {};
    for (uint32_t& pixel : picture.pixels) pixel &= 0xFFFFFF;
    return picture;
}

std::string Picture::png() const {
    std::vector<uint32_t> opaque = pixels;
    for (uint32_t& pixel : opaque) pixel |= 0xFF000000;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_BGRA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    png_image_write_to_memory(&image, bytes.data(), &size, 0, opaque.data(), 0, nullptr);
    bytes.resize(size);
    return bytes;
}

void Picture::writePng(const std::string& path) const {
    std::ofstream(path, std::ios::binary) << png();
}
