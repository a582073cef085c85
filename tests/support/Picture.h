#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// Pixels to look at in a test, as 0xRRGGBB; the origin is the top left corner.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint32_t> pixels;

    /// Outside the picture: 0xFF000000, which no pixel is.
    uint32_t at(int x, int y) const;
    /// How many pixels have the colour, with each channel at most `tolerance` off.
    int count(uint32_t colour, int tolerance = 0) const;

    /// Empty when the file is no PNG.
    static Picture readPng(const std::string& path);
    void writePng(const std::string& path) const;
    /// The bytes of such a file.
    std::string png() const;
};
