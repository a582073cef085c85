#include "postprocess/Refraction.h"

#include "postprocess/FboTexture.h"
#include "postprocess/screenPrograms.h"
#include "renderer/gl.h"

namespace engine {

bool Refraction::setup(float offset) {
    if (!_refractionState) _refractionState = createRefractionState();
    if (!_refractionState) return false;
    if (!_programState) _programState = createCopyState();

    constexpr int stride = 48;
    _refractionState->setVertexAttribPointer("a_position", 3, GL_FLOAT, false, stride, nullptr);
    _refractionState->setVertexAttribPointer("a_texCoord", 2, GL_FLOAT, false, stride, reinterpret_cast<void*>(12));
    _refractionState->setUniformFloat("u_offset", offset);
    if (!_stateBlock) {
        _stateBlock = RenderState::StateBlock::create();
        _stateBlock->setBlend(true, true);
        _stateBlock->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED, true);
        _stateBlock->setDepthTest(false, true);
        _stateBlock->setDepthWrite(false, true);
    }
    return isUsable();
}

void Refraction::apply(Renderer* renderer, FboTexture& picture) {
    PostProcess::apply(renderer, picture);
    _refractionState->setUniformTexture("u_bgTex", picture.getTexture());
    drawCommands(*renderer, _commands, false);
}

}  // namespace engine
