#include "renderer/targets/RenderTarget.h"

#include <algorithm>
#include <cstring>

#include "base/autoreleased.h"
#include "renderer/GraphicsCard.h"

namespace engine::experimental {

static bool fill(Texture2D& texture, unsigned width, unsigned height, PixelFormat format) {
    const auto largest = static_cast<unsigned>(GraphicsCard::getInstance()->getMaxTextureSize());
    if (std::max(width, height) > largest) return false;
    Data pixels = Data::allocate(int64_t{width} * height * 4);
    if (pixels.isNull()) return false;
    std::memset(pixels.getBytes(), 0, pixels.getSize());
    return texture.initWithData(pixels.getBytes(), pixels.getSize(), format, static_cast<int>(width),
                                static_cast<int>(height), Size(width, height));
}

RenderTarget* RenderTarget::create(unsigned width, unsigned height, PixelFormat format) {
    auto* target = autoreleased(new RenderTarget(width, height));
    target->_texture = RefPtr<Texture2D>::adopt(new Texture2D);
    target->_texture->setTextureType(Texture2D::TextureType::FRAME_BUFFER);
    return fill(*target->_texture, width, height, format) ? target : nullptr;
}

}  // namespace engine::experimental
