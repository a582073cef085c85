#pragma once

#include <vector>

#include "sprites/PolygonInfo.h"
#include "sprites/SpriteFrame.h"
#include "sprites/sliced/ScaleSpriteUnit.h"
#include "sprites/sliced/SliceAxis.h"

namespace engine::extension {

/// One picture cut along both axes and laid out for a size, as one mesh. When its tiles are too many for one draw, the
/// mesh keeps the caps, and pieces whose program repeats them take the rest.
class SlicedImage {
public:
    /// The frame is loaded. The centre counts from the top left corner of the untrimmed picture.
    SlicedImage(const SpriteFrame& frame, const Rect& centre, const Size& size, bool tiledX, bool tiledY);

    /// Never less than the caps.
    Size getSize() const { return {_x.getLength(), _y.getLength()}; }
    /// False when there is nothing to draw.
    bool makeMesh(PolygonInfo& polygon) const;
    /// None when the mesh has it all.
    std::vector<RefPtr<ScaleSpriteUnit>> makePieces() const;

private:
    bool fitsOneMesh() const;
    /// From the lower left corner of the trimmed picture, in points, to pixels of the texture at its full size.
    Vec2 toTexture(float x, float y) const;
    ScaleSpriteUnit* makePiece(int column, int row) const;

    const SpriteFrame& _frame;
    float _pixelsPerPoint;
    SliceAxis _x, _y;
};

}  // namespace engine::extension
