#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "renderer/textures/Texture2D.h"

namespace engine {

class SpriteFrame;

/// A texture that many small pictures share. It is divided into equal cells, which are filled while the game runs; each
/// filled cell is a sprite frame.
class TextureGrid : public Texture2D {
public:
    struct GridPoint {
        uint8_t column = 0;
        uint8_t row = 0;
    };

    TextureGrid() { setPremultipliedAlpha(true); }
    ~TextureGrid() override;
    /// Sizes in pixels. Works once, for at most 256 columns and rows.
    bool initWithGridPixelSize(int width, int height, int columnPixelWidth, int rowPixelHeight, PixelFormat format);

    /// Null when the file can't be read, the picture is larger than a cell, or no cell is free. `cell` gets the cell
    /// taken: it is taken until it is returned.
    SpriteFrame* createSpriteFrameWithFileName(const std::string& file, GridPoint* cell = nullptr);
    /// The frame gets its texture later. When the picture can't be used it never does, and the cell stays taken.
    SpriteFrame* createSpriteFrameWithFileNameAsync(const std::string& file, GridPoint* cell = nullptr);

    bool canHoldImage(const Image& image) const;
    /// There must be one.
    GridPoint popFreeGridPoint();
    void returnGridPoint(GridPoint cell) { _freeGridPoints.push_back(cell); }
    /// Converts the picture and sends it into the cell; false when it has no way into the grid's format.
    bool insertImage(const Image& image, GridPoint cell);

    int getColumnsCount() const { return _columnsCount; }
    int getRowsCount() const { return _rowsCount; }
    int getColumnPixelWidth() const { return _columnPixelWidth; }
    int getRowPixelHeight() const { return _rowPixelHeight; }
    /// The last one is taken next.
    const std::vector<GridPoint>& getFreeGridPoints() const { return _freeGridPoints; }

private:
    bool fill(SpriteFrame& frame, const Image& image, GridPoint cell);

    int _columnsCount = 0;
    int _rowsCount = 0;
    int _columnPixelWidth = 0;
    int _rowPixelHeight = 0;
    bool _initialized = false;
    std::vector<GridPoint> _freeGridPoints;
};

}  // namespace engine
