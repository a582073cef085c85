#include "sprites/sliced/PieceGrid.h"

#include <cmath>

namespace engine::extension {

namespace {

/// Where the three slices of one axis go.
class Track {
public:
    Track(float low, float centre, float high, float length, bool tiled)
        : _low(low), _centre(centre), _high(high), _middle(std::fmax(length - low - high, 0.0f)), _tiled(tiled) {}

    float getLength(float asked) const { return _middle > 0 ? asked : _low + _high; }
    /// Stretched pieces begin on whole points, so that no seam shows between them.
    float startOf(int slice) const {
        const float middle = _tiled ? _middle : std::trunc(_middle);
        return slice == 0 ? 0 : slice == 1 ? _low : _low + middle;
    }
    /// What lies beside the centre is stretched as much as the centre is.
    float lengthOf(int slice, float natural) const {
        if (slice != 1) return natural;
        return _tiled ? _middle : _centre > 0 ? natural * _middle / _centre : natural;
    }

private:
    float _low, _centre, _high, _middle;
    bool _tiled;
};

}  // namespace

Size PieceGrid::sizeAt(int column, int row) const {
    return _pieces[row][column] ? _pieces[row][column]->getNaturalSize() : Size();
}

Size PieceGrid::getNaturalSize() const {
    return {sizeAt(0, 1).width + sizeAt(1, 1).width + sizeAt(2, 1).width,
            sizeAt(1, 0).height + sizeAt(1, 1).height + sizeAt(1, 2).height};
}

Rect PieceGrid::getCentre() const {
    return {{sizeAt(0, 1).width, sizeAt(1, 2).height}, sizeAt(1, 1)};
}

Size PieceGrid::layOut(const Size& size, bool tiledX, bool tiledY) const {
    // Corners may be larger than the edges beside them.
    const bool hasCorners = _pieces[0][0];
    const int outer = hasCorners ? 0 : 1;
    const Track x(sizeAt(0, outer).width, sizeAt(1, 1).width, sizeAt(2, outer).width, size.width, tiledX);
    const Track y(sizeAt(outer, 0).height, sizeAt(1, 1).height, sizeAt(outer, 2).height, size.height, tiledY);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            ScaleSpriteUnit* piece = _pieces[row][column];
            if (!piece) continue;
            const Size& natural = piece->getNaturalSize();
            Rect place(x.startOf(column), y.startOf(row), x.lengthOf(column, natural.width),
                       y.lengthOf(row, natural.height));
            // The caps of a tiled bar may be thicker than its centre, and stand out on both sides.
            if (tiledX && !tiledY) place.origin.y = (size.height - place.size.height) / 2;
            if (tiledY && !tiledX) place.origin.x = (size.width - place.size.width) / 2;
            piece->fill(place);
        }
    }
    return {x.getLength(size.width), y.getLength(size.height)};
}

}  // namespace engine::extension
