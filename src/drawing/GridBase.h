#pragma once

#include <cstdint>
#include <vector>

#include "base/autoreleased.h"
#include "drawing/Grabber.h"
#include "math/Rect.h"
#include "math/Vec3.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

class Node;

/// Catches what a NodeGrid draws in a texture, and draws that through a mesh whose points actions move. The kinds
/// build the mesh; this one has none, and shows nothing.
class GridBase : public Ref {
public:
    /// In cells.
    Size getGridSize() const { return {static_cast<float>(_columns), static_cast<float>(_rows)}; }
    int getColumns() const { return _columns; }
    int getRows() const { return _rows; }
    /// The size of a cell.
    const Vec2& getStep() const { return _step; }
    const Rect& getGridRect() const { return _gridRect; }
    /// Counts when the mesh is built anew.
    void setGridRect(const Rect& rect) { _gridRect = rect; }
    bool isTextureFlipped() const { return _textureFlipped; }
    void setTextureFlipped(bool flipped);
    void setNeedDepthTestForBlit(bool need) { _needsDepthTestForBlit = need; }

    bool isActive() const { return _active; }
    void setActive(bool active) { _active = active; }
    /// So many of the following actions go on from the mesh as it is.
    int getReuseCount() const { return _reuseCount; }
    void setReuseCount(int count) { _reuseCount = count; }
    void reuse();

    /// The Director's matrices, for the nodes that are caught.
    virtual void set2DProjection();
    /// These two run while the frame is drawn, before and after what is caught.
    virtual void beforeDraw();
    virtual void afterDraw(Node* node);

    /// Without a texture it makes its own; the zero rectangle is the whole texture. Null for less than one cell, or
    /// for more vertices than an index can name.
    static GridBase* create(const Size& gridSize, Texture2D* texture = nullptr, bool flipped = false) {
        return make<GridBase>(gridSize, texture, flipped, {});
    }

protected:
    template <typename Kind>
    static Kind* make(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect) {
        return autoreleased(new Kind, [&](Kind& grid) { return grid.initWithSize(gridSize, texture, flipped, rect); });
    }
    virtual size_t countVertices() const { return 0; }
    /// Adds the vertices, with addVertex, and the indices.
    virtual void buildMesh() {}
    /// At a corner of the cells.
    void addVertex(int column, int row);

    std::vector<Vec3> _vertices;
    std::vector<Vec3> _originalVertices;  // where effects start from
    std::vector<uint16_t> _indices;

private:
    bool initWithSize(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect);
    void calculateVertexPoints();
    void blit();

    int _columns = 0, _rows = 0;
    Vec2 _step;
    Rect _gridRect;
    RefPtr<Texture2D> _texture;
    std::vector<Vec2> _textureCoordinates;
    Grabber _grabber;
    int _reuseCount = 0;
    bool _active = false;
    bool _textureFlipped = false;
    bool _needsDepthTestForBlit = false;
};

}  // namespace engine
