#pragma once

#include <array>

#include "drawing/GridBase.h"

namespace engine {

/// The corners of a tile: bottom left, bottom right, top left, top right.
using Quad3 = std::array<Vec3, 4>;

/// A quad of its own for each cell.
class TiledGrid3D : public GridBase {
public:
    static TiledGrid3D* create(const Size& gridSize, const Rect& rect = {}) {
        return create(gridSize, nullptr, false, rect);
    }
    static TiledGrid3D* create(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect = {}) {
        return make<TiledGrid3D>(gridSize, texture, flipped, rect);
    }

    // A position is a column and a row.
    Quad3 getTile(const Vec2& position) const { return tileOf(_vertices, indexOf(position)); }
    Quad3 getOriginalTile(const Vec2& position) const { return tileOf(_originalVertices, indexOf(position)); }
    void setTile(const Vec2& position, const Quad3& tile) {
        std::ranges::copy(tile, &_vertices[indexOf(position) * 4]);
    }

    /// Gives every tile, column by column, what `move(Quad3& tile, column, row)` makes of its original.
    template <typename Move>
    void deform(Move move) {
        size_t index = 0;
        for (int column = 0; column < getColumns(); ++column) {
            for (int row = 0; row < getRows(); ++row, ++index) {
                Quad3 tile = tileOf(_originalVertices, index);
                move(tile, column, row);
                std::ranges::copy(tile, &_vertices[index * 4]);
            }
        }
    }

private:
    static Quad3 tileOf(const std::vector<Vec3>& vertices, size_t index) {
        const Vec3* corner = &vertices[index * 4];
        return {corner[0], corner[1], corner[2], corner[3]};
    }
    size_t indexOf(const Vec2& position) const { return static_cast<size_t>(position.x * getRows() + position.y); }
    size_t countVertices() const override { return static_cast<size_t>(getColumns()) * getRows() * 4; }
    void buildMesh() override {
        for (int column = 0; column < getColumns(); ++column) {
            for (int row = 0; row < getRows(); ++row) {
                for (const int corner : {0, 1, 2, 1, 2, 3}) _indices.push_back(_vertices.size() + corner);
                for (int corner = 0; corner < 4; ++corner) addVertex(column + corner % 2, row + corner / 2);
            }
        }
    }
};

}  // namespace engine
