#include "transitions/grids/tileEffects.h"

#include <cmath>
#include <numeric>

#include "scene/Director.h"

namespace engine {

static void shift(Quad3& tile, const Vec3& way) {
    for (Vec3& corner : tile) corner += way;
}

void ShufflingTilesAction::prepare(const TiledGrid3D& grid) {
    if (_seed != noSeed) std::srand(_seed);
    _order.resize(static_cast<size_t>(grid.getColumns()) * grid.getRows());
    std::iota(_order.begin(), _order.end(), 0);
    for (size_t left = _order.size(); left > 0; --left) std::swap(_order[left - 1], _order[std::rand() % left]);
}

void ShuffleTiles::deform(TiledGrid3D& grid, float time) {
    const int rows = grid.getRows();
    const auto way = [time](float step, int cells) { return std::trunc(step * (static_cast<float>(cells) * time)); };
    grid.deform([&](Quad3& tile, int column, int row) {
        const int goal = _order[column * rows + row];
        shift(tile, {way(grid.getStep().x, goal / rows - column), way(grid.getStep().y, goal % rows - row), 0});
    });
}

void TurnOffTiles::deform(TiledGrid3D& grid, float time) {
    const float gone = std::trunc(static_cast<float>(_order.size()) * time);
    for (size_t turn = 0; turn < _order.size(); ++turn) {
        const auto [column, row] = std::div(_order[turn], grid.getRows());
        const Vec2 position(static_cast<float>(column), static_cast<float>(row));
        grid.setTile(position, static_cast<float>(turn) < gone ? Quad3{} : grid.getOriginalTile(position));
    }
}

/// Below 1 once the front has passed the tile, and 0 when it is gone.
static float lead(TileSweep sweep, const Size& cells, float column, float row, float time) {
    const auto ratio = [](float part, float whole) { return whole == 0 ? 1 : part / whole; };
    switch (sweep) {
        case TileSweep::TO_TOP_RIGHT:
            return ratio(column + row, (cells.width + cells.height) * time);
        case TileSweep::TO_BOTTOM_LEFT:
            return ratio((cells.width + cells.height) * (1 - time), column + row);
        case TileSweep::UP:
            return ratio(row, cells.height * time);
        default:
            return cells.height * (1 - time) / std::max(row, 0.1f);
    }
}

void sweepTiles(TiledGrid3D& grid, TileSweep sweep, float time) {
    const bool narrows = sweep == TileSweep::TO_TOP_RIGHT || sweep == TileSweep::TO_BOTTOM_LEFT;
    grid.deform([&](Quad3& tile, int column, int row) {
        const float share =
            std::pow(lead(sweep, grid.getGridSize(), static_cast<float>(column), static_cast<float>(row), time), 6.0f);
        if (share == 0) tile = {};
        if (share == 0 || share >= 1) return;
        const Vec2 inwards = grid.getStep() * (0.5f * (1 - share));
        for (int corner = 0; corner < 4; ++corner) {
            if (narrows) tile[corner].x += corner % 2 ? -inwards.x : inwards.x;
            tile[corner].y += corner / 2 ? -inwards.y : inwards.y;
        }
    });
}

void WavesTiles3D::deform(TiledGrid3D& grid, float time) {
    grid.deform([&](Quad3& tile, int, int) {
        const float height = swing(time, (tile[0].x + tile[0].y) * 0.01f);
        for (Vec3& corner : tile) corner.z = height;
    });
}

void JumpTiles3D::deform(TiledGrid3D& grid, float time) {
    const float height = swing(time, 0);
    grid.deform([&](Quad3& tile, int column, int row) { shift(tile, {0, 0, (column + row) % 2 ? -height : height}); });
}

void splitStrips(TiledGrid3D& grid, bool rows, float time) {
    const Size window = Director::getInstance()->getWinSizeInPixels();
    const Vec3 way = (rows ? Vec3(window.width, 0, 0) : Vec3(0, window.height, 0)) * time;
    grid.deform([&](Quad3& tile, int column, int row) { shift(tile, (column + row) % 2 ? way : -way); });
}

}  // namespace engine
