#include "particle3d/renderers/PSRender.h"

#include "renderer/textures/StraightAlphaSection.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

void PSRender::loadTexture(const std::string& file, PSParticleSystem3D& technique) {
    _texFile = file;
    const StraightAlphaSection straightAlpha(!technique.isUseOldTexture());
    const Texture2D* texture = _mesh.loadTexture(file);
    if (!technique.isUseOldTexture() || !texture || !texture->hasPremultipliedAlpha()) return;
    technique.setOpacityModifyRGB(true);
    technique.setBlendFunc({BlendFunc::ALPHA_PREMULTIPLIED.src, technique.getBlendFunc().dst});
}

}  // namespace engine
