#include <png.h>

#include "base/ByteReader.h"
#include "renderer/image/codecs.h"
#include "renderer/image/pixels.h"

namespace engine {

// libpng leaves a failed call by longjmp. Functions that call setjmp therefore hold nothing that needs a destructor.

static void onError(png_structp png, png_const_charp) {
    png_longjmp(png, 1);
}

static void onWarning(png_structp, png_const_charp) {}

static void readBytes(png_structp png, png_bytep to, size_t count) {
    const uint8_t* from = static_cast<ByteReader*>(png_get_io_ptr(png))->take(count);
    if (!from) png_error(png, "pngReaderCallback failed");
    std::memcpy(to, from, count);
}

/// Asks for 8 bits a channel, without palettes.
static void setTransformations(png_structp png, png_infop info) {
    const int colourType = png_get_color_type(png, info);
    if (colourType == PNG_COLOR_TYPE_PALETTE) png_set_palette_to_rgb(png);
    if (colourType == PNG_COLOR_TYPE_GRAY) png_set_expand_gray_1_2_4_to_8(png);
    if (png_get_valid(png, info, PNG_INFO_tRNS)) png_set_tRNS_to_alpha(png);
    png_set_strip_16(png);
}

static PixelFormat formatOfColourType(int colourType) {
    switch (colourType) {
        case PNG_COLOR_TYPE_GRAY:
            return PixelFormat::I8;
        case PNG_COLOR_TYPE_GRAY_ALPHA:
            return PixelFormat::AI88;
        case PNG_COLOR_TYPE_RGB:
            return PixelFormat::RGB888;
        default:
            return PixelFormat::RGBA8888;
    }
}

static void premultiplyRow(uint8_t* row, const Bitmap& bitmap) {
    if (bitmap.format == PixelFormat::RGBA8888) premultiplyAlpha(row, bitmap.width);
    if (bitmap.format == PixelFormat::AI88) premultiplyGreyAlpha(row, bitmap.width);
}

static bool readPicture(png_structp png, png_infop info, size_t fileSize, Bitmap& bitmap) {
    if (setjmp(png_jmpbuf(png))) return false;

    png_read_info(png, info);
    setTransformations(png, info);
    const int passes = png_set_interlace_handling(png);
    png_read_update_info(png, info);

    bitmap.width = static_cast<int>(png_get_image_width(png, info));
    bitmap.height = static_cast<int>(png_get_image_height(png, info));
    bitmap.format = formatOfColourType(png_get_color_type(png, info));
    // Deflate packs up to 1032 bytes into one, and each may hold 8 pixels.
    if (!bitmap.allocate(fileSize * 1032 * 8)) return false;

    const size_t rowBytes = png_get_rowbytes(png, info);
    for (int pass = 1; pass <= passes; ++pass) {
        uint8_t* row = bitmap.pixels.getBytes();
        for (int y = 0; y < bitmap.height; ++y, row += rowBytes) {
            png_read_row(png, row, nullptr);
            // While the row is still in the processor's cache.
            if (bitmap.premultipliedAlpha && pass == passes) premultiplyRow(row, bitmap);
        }
    }
    return true;
}

bool readPng(std::string_view file, bool premultiplyAlpha, Bitmap& bitmap) {
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, onError, onWarning);
    if (!png) return false;

    ByteReader reader(file);
    png_set_read_fn(png, &reader, readBytes);
    bitmap.premultipliedAlpha = premultiplyAlpha;
    png_infop info = png_create_info_struct(png);
    const bool read = info && readPicture(png, info, file.size(), bitmap);
    png_destroy_read_struct(&png, &info, nullptr);
    return read;
}

static void appendBytes(png_structp png, png_bytep bytes, size_t count) {
    static_cast<std::string*>(png_get_io_ptr(png))->append(reinterpret_cast<const char*>(bytes), count);
}

static bool writePicture(png_structp png, png_infop info, const Bitmap& bitmap, bool dropAlpha) {
    if (setjmp(png_jmpbuf(png))) return false;

    const bool hasAlpha = bitmap.format == PixelFormat::RGBA8888;
    const int colourType = hasAlpha && !dropAlpha ? PNG_COLOR_TYPE_RGBA : PNG_COLOR_TYPE_RGB;
    png_set_IHDR(png, info, bitmap.width, bitmap.height, 8, colourType, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png, info);
    if (hasAlpha && dropAlpha) png_set_filler(png, 0, PNG_FILLER_AFTER);

    const int rowBytes = bitmap.width * (hasAlpha ? 4 : 3);
    const uint8_t* row = bitmap.pixels.getBytes();
    for (int y = 0; y < bitmap.height; ++y, row += rowBytes) png_write_row(png, row);
    png_write_end(png, nullptr);
    return true;
}

std::string writePng(const Bitmap& bitmap, bool dropAlpha) {
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, onError, onWarning);
    if (!png) return {};

    std::string file;
    png_set_write_fn(png, &file, appendBytes, nullptr);
    png_infop info = png_create_info_struct(png);
    if (!info || !writePicture(png, info, bitmap, dropAlpha)) file.clear();
    png_destroy_write_struct(&png, &info);
    return file;
}

}  // namespace engine
