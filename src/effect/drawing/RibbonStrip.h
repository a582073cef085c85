#pragma once

#include <span>
#include <vector>

#include "math/Color.h"
#include "math/Mat4.h"
#include "math/Vec2.h"
#include "math/Vec3.h"

namespace engine {

class CRibbonEmitterRes;

/// Makes one triangle strip of all the ribbons of an emitter. A ribbon's first and last vertex come twice, so that the
/// triangles between two ribbons have no area.
class RibbonStrip {
public:
    struct Vertex {
        Vec3 position;
        Vec2 texCoord;
        Color4B color;
    };
    struct Point {
        Vec3 position;
        /// From the middle to the edge.
        float width;
        /// From 1 down to 0: it fades, and narrows unless the emitter says otherwise.
        float youth;
        /// Along the ribbon in x; y is added to the coordinates of both edges.
        Vec2 texCoord;
        Color4B color;
    };
    /// What the renderer's buffers for ribbons hold.
    static constexpr size_t maxVertices = 2048;

    /// Forgets the vertices.
    void begin(const CRibbonEmitterRes& emitter, const Mat4& view);
    void addPoint(const Point& point) { _points.push_back(point); }
    /// The points since the last ribbon, two at least, are one. Its edges have these texture coordinates.
    void endRibbon(float firstEdge = 0, float secondEdge = 1);
    /// None when there are too many.
    std::span<const Vertex> getVertices() const;

private:
    Vec3 sideOf(const Vec3& direction) const;

    const CRibbonEmitterRes* _emitter = nullptr;  // since begin
    Vec3 _cameraRight;
    Vec3 _cameraUp;
    std::vector<Point> _points;
    std::vector<Vertex> _vertices;
};

}  // namespace engine
