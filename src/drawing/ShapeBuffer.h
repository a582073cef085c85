#pragma once

#include <memory>
#include <vector>

#include "math/Color.h"
#include "math/Vec2.h"

namespace engine {

/// Vertices of plain shapes of one kind, and the GL buffer that they are drawn from. What doesn't change is uploaded
/// once.
class ShapeBuffer {
public:
    /// The numbers are GL's.
    enum class Kind : unsigned { POINTS = 0, LINES = 1, TRIANGLES = 4 };
    struct Vertex {
        Vec2 position;
        Color4B color;
        Vec2 texCoords;
    };
    static_assert(sizeof(Vertex) == 20);

    explicit ShapeBuffer(Kind kind) : _kind(kind) {}
    ~ShapeBuffer();
    ShapeBuffer(const ShapeBuffer&) = delete;
    ShapeBuffer& operator=(const ShapeBuffer&) = delete;

    void add(const Vec2& position, const Color4B& color, const Vec2& texCoords = {}) {
        _vertices.push_back({position, color, texCoords});
        _dirty = true;
    }
    void clear() { _vertices.clear(); }
    std::unique_ptr<ShapeBuffer> clone() const;
    Kind getKind() const { return _kind; }
    bool isEmpty() const { return _vertices.empty(); }

    /// With the program that is in use.
    void draw();

private:
    void setup();
    void upload();

    const Kind _kind;
    std::vector<Vertex> _vertices;
    bool _dirty = false;
    unsigned _buffer = 0;
    unsigned _vertexArray = 0;  // Only where vertex arrays are in use.
};

}  // namespace engine
