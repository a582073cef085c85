#include "effect/drawing/EffectProgram.h"

#include "effect/resources/CEmitterRes.h"
#include "renderer/GLStateCache.h"
#include "renderer/RenderState.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

namespace engine {

using StateBlock = RenderState::StateBlock;

static void bindTexture(unsigned unit, const EffectTexture& picture, int wrap) {
    const unsigned name = picture.get() ? picture.get()->getName() : 0;
    GLStateCache::bindTexture2DN(unit, name);
    if (!name) return;
    // Each time: the same file may be one emitter's picture and another one's mask.
    GLStateCache::activeTexture(GL_TEXTURE0 + unit);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

EffectProgram::EffectProgram(EffectShaderCache::Family family, uint32_t key)
    : _program(EffectShaderCache::getInstance()->getGLProgram(family, key)) {
    if (!_program) return;
    const auto locationOf = [this](const char* name) {
        const Uniform* uniform = _program->getUniform(name);
        return uniform ? uniform->location : -1;
    };
    _viewLocation = locationOf("u_matView");
    _viewProjectionLocation = locationOf("u_matViewProj");
    _parametersLocation = locationOf("u_Param0");
}

void EffectProgram::begin(const CEmitterRes& emitter, const Mat4& view, const Mat4& viewProjection) const {
    if (emitter.m_AlphaCullTexture.get()) bindTexture(2, emitter.m_AlphaCullTexture, GL_REPEAT);
    if (emitter.m_MaskTexture.get()) bindTexture(1, emitter.m_MaskTexture, GL_CLAMP_TO_EDGE);
    bindTexture(0, emitter.m_Texture, GL_REPEAT);

    const BlendFunc blend = emitter.m_Style.GetBlendFunc();
    GLStateCache::blendFunc(blend.src, blend.dst);
    GLStateCache::set(DrawSetting::BLEND, true);
    GLStateCache::set(DrawSetting::CULL_FACE, false);
    GLStateCache::set(DrawSetting::DEPTH_TEST, emitter.m_Style.isDepthTest());
    GLStateCache::set(DrawSetting::DEPTH_WRITE, false);

    _program->use();
    _program->setUniformLocationWithMatrix4fv(_viewLocation, view.m, 1);
    _program->setUniformLocationWithMatrix4fv(_viewProjectionLocation, viewProjection.m, 1);
    _program->setUniformLocationWith4f(_parametersLocation, emitter.m_Scale, emitter.m_GridColumns, emitter.m_GridRows,
                                       0);
}

void EffectProgram::useVertices(unsigned buffer, int stride, std::span<const Attribute> attributes) {
    uint32_t mask = 0;
    for (const Attribute& attribute : attributes) mask |= 1u << attribute.location;
    GLStateCache::enableVertexAttribs(mask);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    for (const auto& [location, size, offset, isColor] : attributes) {
        glVertexAttribPointer(location, size, isColor ? GL_UNSIGNED_BYTE : GL_FLOAT, isColor, stride,
                              reinterpret_cast<const void*>(offset));
    }
}

void EffectProgram::end(size_t vertexCount) {
    Renderer::getCurrent()->countDraw(vertexCount);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    checkGLError();
    StateBlock::restore();
}

}  // namespace engine
