#pragma once

#include <string>
#include <vector>

#include "base/StringUtils.h"
#include "support/Picture.h"

/// A grid file with no cell set.
inline std::string freeGrid(int width, int height) {
    const char header[] = {char(width), char(width >> 8), char(height), char(height >> 8)};
    return std::string(header, 4) + std::string(width * height, 0);
}

/// A grid file from a drawing, the top row first; "#" is set.
inline std::string drawnGrid(const std::vector<std::string>& rows) {
    std::string file = freeGrid(rows[0].size(), rows.size()).substr(0, 4);
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        for (const char cell : *row) file += char(cell == '#');
    }
    return file;
}

inline std::string tileName(int row, int column) {
    return engine::StringUtils::format("m%02d%02d.png", row, column);
}

/// A layer file of tiles of 256 pixels.
inline std::string tileLayer(int columns, int rows) {
    std::string file = engine::StringUtils::format("%d %d", columns * 256, rows * 256);
    for (int i = 0; i < columns * rows; ++i) {
        const int row = i / columns, column = i % columns;
        file += engine::StringUtils::format("\n%d %d 0 ", column * 256 + 128, (rows - row) * 256 - 128);
        file += tileName(row, column);
    }
    return file;
}

inline std::string plainPicture(uint32_t colour, int side = 256) {
    return Picture{side, side, std::vector<uint32_t>(side * side, colour)}.png();
}
