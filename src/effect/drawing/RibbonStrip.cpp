#include "effect/drawing/RibbonStrip.h"

#include "effect/resources/CRibbonEmitterRes.h"

namespace engine {

void RibbonStrip::begin(const CRibbonEmitterRes& emitter, const Mat4& view) {
    _emitter = &emitter;
    _cameraRight = {view.m[0], view.m[4], view.m[8]};
    _cameraUp = {view.m[1], view.m[5], view.m[9]};
    _vertices.clear();
}

std::span<const RibbonStrip::Vertex> RibbonStrip::getVertices() const {
    return _vertices.size() <= maxVertices ? _vertices : std::span<const Vertex>();
}

Vec3 RibbonStrip::sideOf(const Vec3& direction) const {
    switch (_emitter->m_RibbonMode) {
        case CRibbonEmitterRes::ALONG_Y:
            return {0, 1, 0};
        case CRibbonEmitterRes::FLAT:
            return Vec3(-direction.z, 0, direction.x).getNormalized();
        case CRibbonEmitterRes::FACING: {
            const Vec3 along = direction.getNormalized();
            return _cameraUp * along.dot(_cameraRight) - _cameraRight * along.dot(_cameraUp);
        }
        default:
            return Vec3::ZERO;
    }
}

void RibbonStrip::endRibbon(float firstEdge, float secondEdge) {
    const size_t last = _points.size() - 1;
    for (size_t i = 0; i <= last && _vertices.size() <= maxVertices; ++i) {
        const Point& point = _points[i];
        const Vec3 direction = _points[std::min(i + 1, last)].position - _points[i > 0 ? i - 1 : 0].position;
        const Vec3 side = sideOf(direction) * (_emitter->m_EndFlag ? point.width : point.width * point.youth);
        const auto addVertex = [&](const Vec3& position, float edge, bool twice) {
            Vertex vertex{position, point.texCoord + Vec2(0, edge), point.color};
            if (_emitter->m_TextureMode) std::swap(vertex.texCoord.x, vertex.texCoord.y);
            vertex.color.a = static_cast<uint8_t>(vertex.color.a * point.youth);
            _vertices.insert(_vertices.end(), twice ? 2 : 1, vertex);
        };
        addVertex(point.position + side, firstEdge, i == 0);
        addVertex(point.position - side, secondEdge, i == last);
    }
    _points.clear();
}

}  // namespace engine
