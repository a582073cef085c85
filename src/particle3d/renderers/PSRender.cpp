#include "particle3d/renderers/PSRender.h"

#include "renderer/textures/StraightAlphaSection.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

void PSRender::loadTexture(const std::string& file, PSTechnique& technique) {
    _texFile = file;
    const StraightAlphaSection straightAlpha(!technique.useOldTexture);
    const Texture2D* texture = _mesh.loadTexture(file);
    if (!technique.useOldTexture || !texture || !texture->hasPremultipliedAlpha()) return;
    technique.opacityModifyRGB = true;
    technique.blendFunc.src = BlendFunc::ALPHA_PREMULTIPLIED.src;
}

}  // namespace engine
