#pragma once

#include <array>
#include <memory>
#include <vector>

#include "math/BlendFunc.h"
#include "renderer/commands/CustomCommand.h"
#include "scene/Node.h"

namespace engine {

/// Coloured lines and triangles in space, for markers and for finding faults.
class DrawNode3D : public Node {
public:
    static DrawNode3D* create();

    void drawLine(const Vec3& from, const Vec3& to, const Color4F& color);
    /// Corners 0 to 3 go round one face, 4 to 7 round the opposite one.
    void drawCube(const std::array<Vec3, 8>& corners, const Color4F& color);
    void drawTriangle(const Vec3& a, const Vec3& b, const Vec3& c, const Color4F& color);
    void clear() { _shapes = std::make_shared<Shapes>(); }

    void setLineWidth(float width) { _lineWidth = width; }
    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }
    const BlendFunc& getBlendFunc() const { return _blend; }
    void setDepthTestEnabled(bool enabled) { _depthTest = enabled; }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

private:
    struct Vertex {
        Vec3 position;
        Color4F color;
    };
    struct Shapes {
        std::vector<Vertex> lines;
        std::vector<Vertex> triangles;
    };

    DrawNode3D() = default;
    void drawShapes(const Shapes& shapes, const Mat4& transform, bool depthTest) const;

    std::shared_ptr<Shapes> _shapes = std::make_shared<Shapes>();  // A capture keeps them beyond a `clear`.
    float _lineWidth = 1;
    BlendFunc _blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    bool _depthTest = true;
    CustomCommand _command;
};

}  // namespace engine
