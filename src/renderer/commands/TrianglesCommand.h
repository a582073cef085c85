#pragma once

#include <vector>

#include "math/BlendFunc.h"
#include "math/Mat4.h"
#include "renderer/commands/RenderCommand.h"
#include "renderer/commands/Triangles.h"

namespace engine {

class GLProgramState;

/// Textured triangles: sprites, letters, particles. Neighbours with the same texture, blending and program state are
/// drawn in one go.
///
/// In world-space mode the command keeps the vertices, moved to where they are drawn, and works them out again only
/// after a change. Otherwise they stay with their node and are moved on the way to the card.
class TrianglesCommand : public RenderCommand {
public:
    TrianglesCommand() : RenderCommand(Type::TRIANGLES_COMMAND) {}

    void init(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend, const Triangles& triangles,
              const Mat4& modelView, uint32_t flags = 0);
    /// For data that the node changes again before it is drawn.
    void initWithOwnedCopy(float order, unsigned texture, GLProgramState* state, const BlendFunc& blend,
                           const Triangles& triangles, const Mat4& modelView, uint32_t flags = 0);
    void setWorldSpace(bool worldSpace);
    /// The node moved: the next init takes the matrix.
    void setTransformChanged() { _transformChanged = true; }
    /// From now on every init copies the data.
    void keepOwnCopies() { _keepsCopies = true; }

    uint32_t getMaterialID() const override { return _materialID; }
    /// Binds texture, blending and program before the draw.
    virtual void useMaterial();

    const Triangles& getTriangles() const { return _triangles; }
    const Mat4& getModelView() const { return _modelView; }
    bool isWorldSpace() const { return _worldSpace; }
    unsigned getTextureID() const { return _textureID; }
    GLProgramState* getGLProgramState() const { return _programState; }
    const BlendFunc& getBlendType() const { return _blend; }

protected:
    virtual uint32_t makeMaterialID() const;

private:
    /// Nothing has changed since the last init: true for most of what a frame draws.
    bool isUpToDate(const Triangles& triangles) const {
        return _worldSpace && !_transformChanged && !triangles.verticesChanged &&
               triangles.vertCount == _triangles.vertCount && triangles.indexCount == _triangles.indexCount &&
               triangles.indices == _triangles.indices;
    }
    void setTriangles(const Triangles& triangles, const Mat4& modelView);
    void copyTriangles();

    // First what every frame reads, with the base in one line of the processor's cache.
    uint32_t _materialID = 0;
    bool _worldSpace = true;
    bool _transformChanged = true;
    bool _keepsCopies = false;
    Triangles _triangles;

protected:
    unsigned _textureID = 0;
    BlendFunc _blend = BlendFunc::DISABLE;
    GLProgramState* _programState = nullptr;
    Mat4 _modelView;

private:
    std::vector<TexturedVertex> _ownVertices;
    std::vector<uint16_t> _ownIndices;
};

}  // namespace engine
