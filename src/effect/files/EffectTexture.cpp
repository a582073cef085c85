#include "effect/files/EffectTexture.h"

#include "base/log.h"
#include "renderer/textures/StraightAlphaSection.h"
#include "renderer/textures/defaultTextures.h"

namespace engine {

void EffectTexture::load(bool async) {
    if (_path.empty() || _texture || _hasFailed) return;
    const StraightAlphaSection section;
    _texture = async ? LoadTextureWithDefaultExtAsync(_path, Texture2D::getDefaultAlphaPixelFormat())
                     : LoadTextureWithDefaultExt(_path);
    if (!_texture) return giveUp();
    _texture->setTextureType(Texture2D::TextureType::EFFECT);
}

bool EffectTexture::isSettled() {
    if (_texture && _texture->hasFailed()) giveUp();
    return !_texture || _texture->getName() != 0;
}

void EffectTexture::giveUp() {
    _texture = nullptr;
    _hasFailed = true;
    if (_failure) logError(_failure, _path.c_str());
}

}  // namespace engine
