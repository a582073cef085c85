#include "renderer/textures/whiteTexture.h"

#include <cstdint>
#include <string>

#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"

namespace engine {

static const std::string whiteTextureKey = "/cc_2x2_white_image";

Texture2D* whiteTexture() {
    TextureCache* cache = TextureCache::getInstance();
    if (Texture2D* texture = cache->getTextureForKey(whiteTextureKey)) return texture;
    static constexpr uint32_t pixels[] = {~0u, ~0u, ~0u, ~0u};
    const auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(reinterpret_cast<const unsigned char*>(pixels), sizeof pixels, 2, 2, 8, false);
    return cache->addImage(image, whiteTextureKey);
}

bool isWhiteTexture(const Texture2D& texture) {
    return TextureCache::getInstance()->getTextureForKey(whiteTextureKey) == &texture;
}

}  // namespace engine
