#include <algorithm>
#include <cstdio>

#include <tiffio.h>

#include "renderer/image/codecs.h"

namespace engine {

namespace {

struct MemoryFile {
    std::string_view bytes;
    uint64_t position = 0;
};

MemoryFile& fileOf(thandle_t handle) {
    return *static_cast<MemoryFile*>(handle);
}

tmsize_t readBytes(thandle_t handle, void* to, tmsize_t size) {
    MemoryFile& file = fileOf(handle);
    if (size < 0 || static_cast<uint64_t>(size) > file.bytes.size() - file.position) return 0;
    std::memcpy(to, file.bytes.data() + file.position, size);
    file.position += size;
    return size;
}

tmsize_t writeBytes(thandle_t, void*, tmsize_t) {
    return 0;
}

toff_t seek(thandle_t handle, toff_t offset, int from) {
    MemoryFile& file = fileOf(handle);
    if (from == SEEK_CUR) offset += file.position;
    if (from == SEEK_END) offset += file.bytes.size();
    if (offset > file.bytes.size()) return static_cast<toff_t>(-1);
    return file.position = offset;
}

int close(thandle_t) {
    return 0;
}

toff_t sizeOf(thandle_t handle) {
    return fileOf(handle).bytes.size();
}

/// Lets the library read the bytes in place.
int map(thandle_t handle, void** base, toff_t* size) {
    *base = const_cast<char*>(fileOf(handle).bytes.data());
    *size = sizeOf(handle);
    return 1;
}

void unmap(thandle_t, void*, toff_t) {}

int keepQuiet(TIFF*, void*, const char*, const char*, va_list) {
    return 1;
}

TIFF* open(MemoryFile& file, int64_t mostPixels) {
    TIFFOpenOptions* options = TIFFOpenOptionsAlloc();
    if (!options) return nullptr;
    TIFFOpenOptionsSetMaxSingleMemAlloc(options, mostPixels * 4);
    TIFFOpenOptionsSetErrorHandlerExtR(options, keepQuiet, nullptr);
    TIFFOpenOptionsSetWarningHandlerExtR(options, keepQuiet, nullptr);
    TIFF* tiff =
        TIFFClientOpenExt("file.tif", "r", &file, readBytes, writeBytes, seek, close, sizeOf, map, unmap, options);
    TIFFOpenOptionsFree(options);
    return tiff;
}

bool readPixels(TIFF* tiff, int64_t mostPixels, Bitmap& bitmap) {
    uint32_t width = 0, height = 0;
    TIFFGetField(tiff, TIFFTAG_IMAGEWIDTH, &width);
    TIFFGetField(tiff, TIFFTAG_IMAGELENGTH, &height);
    bitmap.width = static_cast<int>(width);
    bitmap.height = static_cast<int>(height);
    bitmap.format = PixelFormat::RGBA8888;
    if (!bitmap.allocate(mostPixels)) return false;

    auto* raster = reinterpret_cast<uint32_t*>(bitmap.pixels.getBytes());
    constexpr int stopAtErrors = 1;
    return TIFFReadRGBAImageOriented(tiff, width, height, raster, ORIENTATION_TOPLEFT, stopAtErrors);
}

}  // namespace

bool readTiff(std::string_view bytes, Bitmap& bitmap) {
    const int64_t mostPixels = std::max<int64_t>(largestPlainBitmap, bytes.size() * 4096);
    MemoryFile file{bytes};
    TIFF* tiff = open(file, mostPixels);
    if (!tiff) return false;
    const bool read = readPixels(tiff, mostPixels, bitmap);
    TIFFClose(tiff);
    return read;
}

}  // namespace engine
