#pragma once

#include "math/BlendFunc.h"

namespace engine {

class CGetInfo;

/// How something is blended, culled and tested for depth: what counts of a file in the folder "rs/".
struct CRenderStyle {
    /// Do a model's meshes take the blend factors? Emitters always do.
    int m_BlendEnable = 0;
    int m_BlendType = 5;
    int m_BlendMode = 2;
    /// Switches a mesh's alpha test on.
    int m_MeshFlag = 0;
    int m_DepthFunc = 0;
    int m_CullMode = 0;

    /// What the text doesn't say keeps its default.
    static CRenderStyle read(CGetInfo& input);

    BlendFunc GetBlendFunc() const;
    /// GL_FRONT, GL_BACK, or 0 for no culling.
    unsigned GetCullFace() const;
    bool isDepthTest() const { return m_DepthFunc != 8; }
};

}  // namespace engine
