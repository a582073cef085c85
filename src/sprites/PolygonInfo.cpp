#include "sprites/PolygonInfo.h"

#include <algorithm>

namespace engine {

PolygonInfo& PolygonInfo::operator=(const PolygonInfo& other) {
    if (this == &other) return *this;
    rect = other.rect;
    filename = other.filename;
    setTriangles(other.triangles);
    _mirroredX = other._mirroredX;
    _mirroredY = other._mirroredY;
    _windingReversed = other._windingReversed;
    return *this;
}

void PolygonInfo::setQuad(TexturedQuad* quad) {
    _vertices.clear();
    _indices.clear();
    _windingReversed = false;
    triangles = Triangles::ofQuads(quad, 1);
}

void PolygonInfo::setTriangles(const Triangles& from) {
    _vertices.assign(from.verts, from.verts + from.vertCount);
    _indices.assign(from.indices, from.indices + from.indexCount);
    pointAtMesh();
}

void PolygonInfo::pointAtMesh() {
    triangles = {_vertices.data(), _indices.data(), static_cast<int>(_vertices.size()),
                 static_cast<int>(_indices.size())};
    _mirroredX = _mirroredY = _windingReversed = false;
}

bool PolygonInfo::setMesh(std::vector<TexturedVertex> vertices, std::vector<uint16_t> indices) {
    const bool inside =
        std::all_of(indices.begin(), indices.end(), [&](uint16_t index) { return index < vertices.size(); });
    if (!inside || indices.empty() || indices.size() % 3 != 0) return false;
    if (vertices.size() > maxBatchVertices || indices.size() > maxBatchIndices) return false;
    _vertices = std::move(vertices);
    _indices = std::move(indices);
    pointAtMesh();
    return true;
}

float PolygonInfo::getArea() const {
    float area = 0;
    for (int i = 0; i + 2 < triangles.indexCount; i += 3) {
        const Vec3& a = triangles.verts[triangles.indices[i]].position;
        const Vec3& b = triangles.verts[triangles.indices[i + 1]].position;
        const Vec3& c = triangles.verts[triangles.indices[i + 2]].position;
        area += (a.x * (b.y - c.y) + b.x * (c.y - a.y) + c.x * (a.y - b.y)) / 2;
    }
    return area;
}

void PolygonInfo::mirror(bool x, bool y, const Size& size) {
    const bool turnX = x != _mirroredX, turnY = y != _mirroredY;
    if (!isMesh() || (!turnX && !turnY)) return;
    for (TexturedVertex& vertex : _vertices) {
        if (turnX) vertex.position.x = size.width - vertex.position.x;
        if (turnY) vertex.position.y = size.height - vertex.position.y;
    }
    setWindingReversed(x != y);
    _mirroredX = x;
    _mirroredY = y;
    triangles.verticesChanged = true;
}

void PolygonInfo::setWindingReversed(bool reversed) {
    if (reversed == _windingReversed) return;
    // All quads share their indices.
    if (!isMesh()) setTriangles(triangles);
    for (size_t i = 0; i + 2 < _indices.size(); i += 3) std::swap(_indices[i], _indices[i + 2]);
    _windingReversed = reversed;
    triangles.verticesChanged = true;
}

}  // namespace engine
