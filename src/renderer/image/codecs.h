#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "renderer/image/Bitmap.h"

namespace engine {

// One reader for each kind of file. They take any bytes, and return false when these hold no whole picture.

bool readPng(std::string_view file, bool premultiplyAlpha, Bitmap& bitmap);
bool readJpeg(std::string_view file, Bitmap& bitmap);
bool readTiff(std::string_view file, Bitmap& bitmap);
bool readWebp(std::string_view file, Bitmap& bitmap);
bool readTga(std::string_view file, Bitmap& bitmap);

// Textures made for graphics cards, with all their levels. What no card here takes is decoded.

/// Files of version 2 don't say whether their colours are premultiplied.
bool readPvr(std::string_view file, bool version2Premultiplied, Bitmap& bitmap);
bool isPkm(std::string_view file);
bool readPkm(std::string_view file, Bitmap& bitmap);
bool readDds(std::string_view file, bool keepCompressed, Bitmap& bitmap);
bool readKtx(std::string_view file, Bitmap& bitmap);

// The writers take RGBA8888 and RGB888, and return the file's bytes, or nothing when they fail.

std::string writePng(const Bitmap& bitmap, bool dropAlpha);
std::string writeJpeg(const Bitmap& bitmap, int quality);
std::string writeWebp(const Bitmap& bitmap, int quality);

}  // namespace engine
