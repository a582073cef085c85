#pragma once

#include <climits>

#include "transitions/grids/GridAction.h"

namespace engine {

// The effects that move the picture's tiles one by one.

/// Every corner of every tile trembles; with `Once` the tiles stay as the very first frame has left them.
template <bool Once>
class ShakenTiles : public TiledGrid3DAction {
public:
    static ShakenTiles* create(float duration, const Size& gridSize, int range, bool shakeZ) {
        return makeAction<ShakenTiles>(duration, gridSize, range, shakeZ);
    }
    ShakenTiles(float duration, const Size& gridSize, int range, bool shakeZ)
        : GridAction(duration, gridSize), _range(range), _shakeZ(shakeZ) {}
    ShakenTiles* clone() const override { return create(_duration, _gridSize, _range, _shakeZ); }

private:
    void deform(TiledGrid3D& grid, float) override {
        if (std::exchange(_shaken, true) && Once) return;
        grid.deform([this](Quad3& tile, int, int) {
            for (Vec3& corner : tile) corner.x += randomShake(_range);
            for (Vec3& corner : tile) corner.y += randomShake(_range);
            for (Vec3& corner : tile) corner.z += _shakeZ ? randomShake(_range) : 0;
        });
    }

    int _range;
    bool _shakeZ;
    bool _shaken = false;
};
using ShakyTiles3D = ShakenTiles<false>;
using ShatteredTiles3D = ShakenTiles<true>;

/// Puts the tiles in a random order at every start. The seed starts the process's `rand` anew, unless it is `noSeed`.
class ShufflingTilesAction : public TiledGrid3DAction {
public:
    static constexpr unsigned noSeed = UINT_MAX;
    ShufflingTilesAction(float duration, const Size& gridSize, unsigned seed)
        : GridAction(duration, gridSize), _seed(seed) {}

protected:
    void prepare(const TiledGrid3D& grid) override;

    unsigned _seed;
    std::vector<int> _order;
};

/// Each tile slides into another one's cell.
class ShuffleTiles : public ShufflingTilesAction {
public:
    static ShuffleTiles* create(float duration, const Size& gridSize, unsigned seed) {
        return makeAction<ShuffleTiles>(duration, gridSize, seed);
    }
    using ShufflingTilesAction::ShufflingTilesAction;
    ShuffleTiles* clone() const override { return create(_duration, _gridSize, _seed); }

private:
    void deform(TiledGrid3D& grid, float time) override;
};

/// The tiles go out one after another.
class TurnOffTiles : public ShufflingTilesAction {
public:
    static TurnOffTiles* create(float duration, const Size& gridSize, unsigned seed = 0) {
        return makeAction<TurnOffTiles>(duration, gridSize, seed);
    }
    using ShufflingTilesAction::ShufflingTilesAction;
    TurnOffTiles* clone() const override { return create(_duration, _gridSize, _seed); }

private:
    void deform(TiledGrid3D& grid, float time) override;
};

enum class TileSweep { TO_TOP_RIGHT, TO_BOTTOM_LEFT, UP, DOWN };
void sweepTiles(TiledGrid3D& grid, TileSweep sweep, float time);

/// The tiles shrink away, in a front that sweeps over the picture.
template <TileSweep Sweep>
class FadeOutTiles : public TiledGrid3DAction {
public:
    static FadeOutTiles* create(float duration, const Size& gridSize) {
        return makeAction<FadeOutTiles>(duration, gridSize);
    }
    using GridAction::GridAction;
    FadeOutTiles* clone() const override { return create(_duration, _gridSize); }

private:
    void deform(TiledGrid3D& grid, float time) override { sweepTiles(grid, Sweep, time); }
};
using FadeOutTRTiles = FadeOutTiles<TileSweep::TO_TOP_RIGHT>;
using FadeOutBLTiles = FadeOutTiles<TileSweep::TO_BOTTOM_LEFT>;
using FadeOutUpTiles = FadeOutTiles<TileSweep::UP>;
using FadeOutDownTiles = FadeOutTiles<TileSweep::DOWN>;

/// The tiles bob on waves.
class WavesTiles3D : public PlainSwing<WavesTiles3D, TiledGrid3D> {
    using PlainSwing::PlainSwing;
    void deform(TiledGrid3D& grid, float time) override;
};

/// Neighbours jump against each other.
class JumpTiles3D : public PlainSwing<JumpTiles3D, TiledGrid3D> {
    using PlainSwing::PlainSwing;
    void deform(TiledGrid3D& grid, float time) override;
};

void splitStrips(TiledGrid3D& grid, bool rows, float time);

/// Strips leave the window lengthwise, by turns to the one side and the other.
template <bool Rows>
class SplitStrips : public TiledGrid3DAction {
public:
    static SplitStrips* create(float duration, unsigned count) {
        const auto strips = static_cast<float>(count);
        return makeAction<SplitStrips>(duration, Rows ? Size(1, strips) : Size(strips, 1));
    }
    using GridAction::GridAction;
    SplitStrips* clone() const override { return makeAction<SplitStrips>(_duration, _gridSize); }

private:
    void deform(TiledGrid3D& grid, float time) override { splitStrips(grid, Rows, time); }
};
using SplitRows = SplitStrips<true>;
using SplitCols = SplitStrips<false>;

}  // namespace engine
