#include "effect/files/CRenderStyle.h"

#include "effect/files/CGetInfo.h"
#include "renderer/gl.h"

namespace engine {

CRenderStyle CRenderStyle::read(CGetInfo& input) {
    CRenderStyle style;
    if (input.integer() != 1) return style;

    int unused = 0;
    for (int* field : {&unused, &style.m_BlendEnable, &style.m_BlendType, &style.m_BlendMode, &style.m_MeshFlag,
                       &unused, &unused, &unused, &unused, &style.m_DepthFunc, &unused, &style.m_CullMode}) {
        const int value = input.integer();
        if (!input.failed()) *field = value;
    }
    return style;
}

BlendFunc CRenderStyle::GetBlendFunc() const {
    static constexpr struct {
        int type, mode;
        BlendFunc factors;
    } blends[] = {
        {2, 2, {GL_ONE, GL_ONE}},       {3, 4, {GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR}}, {3, 2, {GL_SRC_COLOR, GL_ONE}},
        {5, 2, {GL_SRC_ALPHA, GL_ONE}}, {6, 2, {GL_ONE_MINUS_SRC_ALPHA, GL_ONE}},
    };
    for (const auto& blend : blends) {
        if (blend.type == m_BlendType && blend.mode == m_BlendMode) return blend.factors;
    }
    return BlendFunc::ALPHA_NON_PREMULTIPLIED;
}

unsigned CRenderStyle::GetCullFace() const {
    if (m_CullMode == 1) return 0;
    return m_CullMode == 2 ? GL_FRONT : GL_BACK;
}

}  // namespace engine
