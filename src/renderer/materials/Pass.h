#pragma once

#include "base/RefPtr.h"
#include "renderer/RenderState.h"

namespace engine {

class GLProgramState;
class Mat4;
class Technique;
class Vec4;
class VertexAttribBinding;

/// One draw of a mesh: a program with its uniforms, the mesh's vertices as that program reads them, a texture and GL
/// states. What it doesn't say itself, its technique and material say.
class Pass : public RenderState {
public:
    /// Without a program state a pass has only that of its material's target.
    static Pass* create(Technique* technique);
    static Pass* createWithGLProgramState(Technique* technique, GLProgramState* programState);
    ~Pass() override;
    /// With a copy of the program state, and the same vertices.
    Pass* clone() const;

    GLProgramState* getGLProgramState() const { return _programState; }
    void setGLProgramState(GLProgramState* programState);
    /// Its own, or else that of its material's target. Null when there is neither: then it draws nothing.
    GLProgramState* getEffectiveProgramState() const;
    VertexAttribBinding* getVertexAttributeBinding() const { return _binding; }
    void setVertexAttribBinding(VertexAttribBinding* binding);

    // Both reach GL with the next bind. A program without such a uniform is left alone.
    void setUniformColor(const Vec4& color);
    /// The vectors aren't copied.
    void setUniformMatrixPalette(int count, const Vec4* palette);

    void bindVertexAttributes() const;
    /// Makes all ready for the draw. Neighbours that share their vertices bind them once.
    void bind(const Mat4& modelView, bool withVertexAttributes = true);
    /// `restore` brings GL back to the default state.
    void unbind(bool restore) const;

private:
    Pass();

    RefPtr<GLProgramState> _programState;
    RefPtr<VertexAttribBinding> _binding;
    int _colorLocation = -1;
    int _paletteLocation = -1;
};

}  // namespace engine
