#pragma once

#include <string>
#include <vector>

#include "math/Rect.h"
#include "renderer/commands/Triangles.h"

namespace engine {

/// What a sprite is drawn from: the quad of its rectangle, which belongs to the sprite, or a mesh of its own that
/// covers only the opaque part of the picture.
class PolygonInfo {
public:
    Rect rect;             // In points of the texture.
    std::string filename;  // Of the texture.

    PolygonInfo() = default;
    PolygonInfo(const PolygonInfo& other) { *this = other; }
    /// The copy has vertices of its own, even of a quad.
    PolygonInfo& operator=(const PolygonInfo& other);

    void setQuad(TexturedQuad* quad);
    /// Takes copies of the vertices and indices.
    void setTriangles(const Triangles& from);
    /// False, and no change, when an index points beyond the vertices, there is no whole triangle, or more than one
    /// draw takes.
    bool setMesh(std::vector<TexturedVertex> vertices, std::vector<uint16_t> indices);

    bool isMesh() const { return !_vertices.empty(); }
    int getVertCount() const { return triangles.vertCount; }
    int getTrianglesCount() const { return triangles.indexCount / 3; }
    /// Positive when the triangles run counter-clockwise.
    float getArea() const;

    /// Turns a mesh over within a content of this size, or back; the triangles keep their direction.
    void mirror(bool x, bool y, const Size& size);
    /// Lets all triangles run the other way round, or back. A quad becomes a mesh by it.
    void setWindingReversed(bool reversed);

    Triangles triangles;

private:
    void pointAtMesh();

    std::vector<TexturedVertex> _vertices;
    std::vector<uint16_t> _indices;
    bool _mirroredX = false;
    bool _mirroredY = false;
    bool _windingReversed = false;
};

}  // namespace engine
