#pragma once

#include "renderer/commands/TrianglesCommand.h"

namespace engine {

struct TColorTransform;

/// Triangles that are recoloured region by region: a mask on the second texture unit marks the regions.
class TrianglesTColorCommand : public TrianglesCommand {
public:
    /// What the program does after recolouring.
    enum Mode : int { PLAIN = 0, GREY = 1, LIGHT = 2 };

    /// Without a mask (0) the whole picture counts as the red region.
    void init(float order, unsigned texture, unsigned mask, GLProgramState* state, const BlendFunc& blend,
              const Triangles& triangles, const Mat4& modelView, uint32_t flags = 0);
    void useMaterial() override;

    // What a state of the palette program needs before it is drawn with.
    static void setColorTransform(GLProgramState& state, const TColorTransform& transform);
    static void setMode(GLProgramState& state, Mode mode);
    static void setBloom(GLProgramState& state, float strength);

protected:
    uint32_t makeMaterialID() const override;

private:
    unsigned _maskID = 0;
};

}  // namespace engine
