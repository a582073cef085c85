#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/RefPtr.h"
#include "math/BlendFunc.h"
#include "math/Mat4.h"
#include "math/Vec2.h"
#include "math/Vec4.h"

namespace engine {

class Texture2D;
struct PSDrawing;

/// Triangles in the world that are made anew for every draw, and drawn at once. Its memory grows with the most that
/// were ever wanted.
class ParticleMesh {
public:
    /// Refraction reads the same layout.
    struct VertexInfo {
        Vec3 position;
        Vec2 texCoord;
        Vec4 color;
    };
    /// About 100 MB. What needs more isn't drawn.
    static constexpr size_t mostVertices = 1 << 21;

    ParticleMesh();
    /// A copy has the texture, and no triangles.
    ParticleMesh(const ParticleMesh& other);
    ~ParticleMesh();

    /// Null when it can't be loaded: then only the colours are drawn.
    Texture2D* loadTexture(const std::string& file);
    /// Where the visiting camera stands and how it is turned.
    static const Mat4& cameraToWorld();
    static Vec4 premultiplied(const Vec4& color) {
        return {color.x * color.w, color.y * color.w, color.z * color.w, color.w};
    }

    /// Vertices to fill, for shapes that are all joined up alike. Whole shapes, but perhaps fewer than asked for.
    std::span<VertexInfo> makeShapes(size_t count, size_t verticesEach, std::span<const uint32_t> indices);
    /// The other way: none, and then band after band.
    void clear();
    /// Vertices to fill, a pair for each point along the band.
    std::span<VertexInfo> addBand(size_t points);

    bool cullsBackFaces = true;
    bool depthTest = true;
    bool depthWrite = false;
    /// Queues the draw, or hands it to the effects that it is to take part in.
    void submitDraw(const PSDrawing& drawing, const BlendFunc& blendFunc);

private:
    class Command;

    std::span<VertexInfo> addVertices(size_t count);
    bool isInView() const;

    RefPtr<Texture2D> _texture;
    std::vector<VertexInfo> _vertices;
    size_t _vertexCount = 0;
    std::vector<uint32_t> _indices;
    size_t _indexCount = 0;
    /// Indices of shapes only ever get more, so those that a buffer has stay right.
    bool _indicesLast = false;
    /// Made for the first draw.
    std::unique_ptr<Command> _command;
};

}  // namespace engine
