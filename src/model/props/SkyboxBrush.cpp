#include "model/props/SkyboxBrush.h"

#include "base/autoreleased.h"
#include "math/BlendFunc.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/commands/QueueStateGuard.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"
#include "scene/Camera.h"

namespace engine {

SkyboxBrush* SkyboxBrush::create(TextureCube* cube) {
    if (!cube) return nullptr;
    return autoreleased(new SkyboxBrush(cube));
}

void SkyboxBrush::drawBackground(Camera& camera) {
    drawSky(*_cube, getView(camera), Color4F::WHITE, false);
}

Mat4 SkyboxBrush::getView(const Camera& camera) {
    const float* p = camera.getProjectionMatrix().m;
    Mat4 toView;
    // A camera without perspective would see a single point of the sky: it gets a right angle from top to bottom.
    const float scale = p[11] == 0 ? p[5] : 1;
    toView.setColumn(0, scale / p[0], 0, 0, 0);
    toView.setColumn(1, 0, scale / p[5], 0, 0);
    toView.setColumn(3, p[8] / p[0], p[9] / p[5], -1, 0);
    return camera.getCachedWorldMatrix() * toView;
}

void SkyboxBrush::drawSky(const TextureCube& cube, const Mat4& view, const Color4F& color, bool depthTest) {
    const QueueStateGuard guard;
    GLStateCache::set(DrawSetting::CULL_FACE, false);
    GLStateCache::set(DrawSetting::DEPTH_TEST, depthTest);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, false);
    GLStateCache::set(DrawSetting::DEPTH_FUNCTION, GL_LEQUAL);
    const BlendFunc blend = color.a < 1 ? BlendFunc::ALPHA_NON_PREMULTIPLIED : BlendFunc::DISABLE;
    GLStateCache::blendFunc(blend.src, blend.dst);

    GLProgram* program = GLProgramCache::getInstance()->getGLProgram(ProgramKey::SKYBOX);
    program->use();
    program->setUniformLocationWithMatrix4fv(program->getUniformLocation("u_cameraRot"), view.m, 1);
    program->setUniformLocationWith4fv(program->getUniformLocation("u_color"), &color.r, 1);
    program->setUniformLocationWith1i(program->getUniformLocation("u_Env"), 1);
    GLStateCache::bindTextureN(1, cube.getCubeName(), GL_TEXTURE_CUBE_MAP);

    static constexpr float corners[] = {-1, -1, 1, -1, -1, 1, 1, 1};
    GLStateCache::enableVertexAttribs(GLProgram::MASK_POSITION);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(GLProgram::SLOT_POSITION, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    Renderer::getCurrent()->countDraw(4);
}

}  // namespace engine
