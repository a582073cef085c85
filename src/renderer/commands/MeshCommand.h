#pragma once

#include <sys/types.h>

#include "math/Mat4.h"
#include "math/Vec4.h"
#include "renderer/RenderState.h"
#include "renderer/commands/RenderCommand.h"

namespace engine {

class GLProgramState;
class Material;
class Pass;
struct BlendFunc;

/// One of the copies of an instanced draw, as the attributes "a_instanceMatrix", "a_texCoord3" and "a_BoneOffset".
struct MeshInstance {
    Mat4 matrix;
    Vec4 color;
    float boneOffset = 0;
};

/// Draws a mesh: with a material, or with a program state, a texture and a state block. Neighbours with the same
/// material id share buffers and program, which are bound once for all of them.
class MeshCommand : public RenderCommand {
public:
    MeshCommand() : RenderCommand(Type::MESH_COMMAND) {}
    ~MeshCommand() override;

    // Buffers are GL names; the primitive and the format of the indices are GL's numbers.
    void init(float order, Material* material, unsigned vertexBuffer, unsigned indexBuffer, unsigned primitive,
              unsigned indexFormat, ssize_t indexCount, const Mat4& modelView, uint32_t flags = 0);
    void init(float order, unsigned texture, GLProgramState* state, RenderState::StateBlock* stateBlock,
              unsigned vertexBuffer, unsigned indexBuffer, unsigned primitive, unsigned indexFormat, ssize_t indexCount,
              const Mat4& modelView, uint32_t flags = 0);
    /// Null leaves the present one.
    void setGLProgramState(GLProgramState* state, RenderState::StateBlock* stateBlock);

    /// To be called when one of these changes. Without an id, 0, a mesh shares nothing.
    void genMaterialID(unsigned texture, const GLProgramState* state, unsigned vertexBuffer, unsigned indexBuffer,
                       const BlendFunc& blend);
    void setMaterialID(uint32_t id) { _materialID = id; }
    uint32_t getMaterialID() const override { return _materialID; }

    /// Sent as "u_color".
    void setDisplayColor(const Vec4& color) { _displayColor = color; }
    const Vec4& getDisplayColor() const { return _displayColor; }
    // The bones of a skinned mesh, sent as "u_matrixPalette". The vectors aren't copied.
    void setMatrixPalette(const Vec4* palette) { _matrixPalette = palette; }
    void setMatrixPaletteSize(int size) { _matrixPaletteSize = size; }
    /// Draws many copies at once, from a buffer of MeshInstance. With the buffer 0 it draws the mesh once again.
    void setInstanceData(unsigned buffer, int count) {
        _instanceBuffer = buffer;
        _instanceCount = count;
    }

    /// Draws it alone.
    void execute() override;
    /// Those that it was given in place of a material.
    void bindTextureAndState() const;
    // --- Batches: the first mesh begins and ends one, and all draw in it ---
    void preBatchDraw();
    void batchDraw();
    /// `restore` brings GL back to the default state.
    void postBatchDraw(bool restore);

protected:
    // Around the batch that it begins, for GL state that no material knows.
    virtual void onBeginBatch() {}
    virtual void onEndBatch() {}

private:
    void setGeometry(float order, unsigned vertexBuffer, unsigned indexBuffer, unsigned primitive, unsigned indexFormat,
                     ssize_t indexCount, const Mat4& modelView, uint32_t flags);
    /// The pass of a material that has just one, or null.
    Pass* singlePass() const;
    void drawPass(Pass& pass, bool withVertexAttributes);
    void drawWithProgramState();
    void drawElements();
    void drawInstances() const;
    void bindBuffers();
    uint32_t pointAttributes() const;
    void releaseVAO();

    Vec4 _displayColor{1, 1, 1, 1};
    const Vec4* _matrixPalette = nullptr;
    int _matrixPaletteSize = 0;
    uint32_t _materialID = 0;

    unsigned _vertexArray = 0;  // made for the first draw without a material
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0;
    unsigned _primitive = 0;
    unsigned _indexFormat = 0;
    ssize_t _indexCount = 0;
    Mat4 _modelView;

    unsigned _instanceBuffer = 0;
    int _instanceCount = 0;

    Material* _material = nullptr;
    // Without a material:
    GLProgramState* _programState = nullptr;
    RenderState::StateBlock* _stateBlock = nullptr;
    unsigned _textureID = 0;
    int _colorLocation = -1;
    int _paletteLocation = -1;
};

}  // namespace engine
