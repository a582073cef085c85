#pragma once

#include "sprites/sliced/ScaleSpriteUnit.h"

namespace engine::extension {

/// Separate pictures as the slices of a sprite, in three columns from the left and three rows from the bottom. The
/// centre is always there; an axis may do without its caps. It doesn't own the pieces, which must be prepared.
class PieceGrid {
public:
    void put(int column, int row, ScaleSpriteUnit* piece) { _pieces[row][column] = piece; }

    Size getNaturalSize() const;
    /// Within the natural size, counting from the top left corner.
    Rect getCentre() const;
    /// Gives the size that it took: never less than the caps.
    Size layOut(const Size& size, bool tiledX, bool tiledY) const;

private:
    /// Zero for a piece that isn't there.
    Size sizeAt(int column, int row) const;

    ScaleSpriteUnit* _pieces[3][3] = {};
};

}  // namespace engine::extension
