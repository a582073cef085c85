#pragma once

#include "drawing/GridBase.h"

namespace engine {

/// One surface: its cells share their corners, so moving a point bends the picture around it.
class Grid3D : public GridBase {
public:
    static Grid3D* create(const Size& gridSize, const Rect& rect = {}) {
        return create(gridSize, nullptr, false, rect);
    }
    static Grid3D* create(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect = {}) {
        return make<Grid3D>(gridSize, texture, flipped, rect);
    }

    // A position is a column and a row, from 0 to their numbers.
    const Vec3& getVertex(const Vec2& position) const { return _vertices[indexOf(position)]; }
    const Vec3& getOriginalVertex(const Vec2& position) const { return _originalVertices[indexOf(position)]; }
    void setVertex(const Vec2& position, const Vec3& vertex) { _vertices[indexOf(position)] = vertex; }

    /// Gives every point, column by column, what `move(Vec3& vertex, column, row)` makes of its original.
    template <typename Move>
    void deform(Move move) {
        size_t index = 0;
        for (int column = 0; column <= getColumns(); ++column) {
            for (int row = 0; row <= getRows(); ++row, ++index) {
                move(_vertices[index] = _originalVertices[index], column, row);
            }
        }
    }

private:
    size_t indexOf(const Vec2& position) const {
        return static_cast<size_t>(position.x * (getRows() + 1) + position.y);
    }
    size_t countVertices() const override { return static_cast<size_t>(getColumns() + 1) * (getRows() + 1); }
    void buildMesh() override {
        const int next = getRows() + 1;
        for (int column = 0; column <= getColumns(); ++column) {
            for (int row = 0; row <= getRows(); ++row) addVertex(column, row);
        }
        for (int row = 0; row < getRows(); ++row) {
            for (int column = 0; column < getColumns(); ++column) {
                for (const int corner : {0, next, 1, next, next + 1, 1})
                    _indices.push_back(column * next + row + corner);
            }
        }
    }
};

}  // namespace engine
