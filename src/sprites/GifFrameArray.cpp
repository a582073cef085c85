#include "sprites/GifFrameArray.h"

#include "renderer/image/GifDecoder.h"

namespace engine {

std::unique_ptr<GifFrameArray> GifFrameArray::create(const std::string& path) {
    auto array = std::make_unique<GifFrameArray>();
    return array->initWithGifFile(path) ? std::move(array) : nullptr;
}

bool GifFrameArray::initWithGifFile(const std::string& path) {
    GifDecoder decoder;
    if (!decoder.loadFile(path)) return false;
    _frames.clear();
    for (int i = 0; i < decoder.getFrameCount(); ++i) {
        const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
        if (!texture->initWithImage(decoder.getFrame(i)->getImage())) continue;
        texture->setTextureType(Texture2D::TextureType::GIF);
        _frames.pushBack(SpriteFrame::createWithTexture(texture, {{0, 0}, texture->getContentSize()}));
    }
    return true;
}

}  // namespace engine
