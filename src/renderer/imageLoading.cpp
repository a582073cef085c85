#include "renderer/imageLoading.h"

#include <memory>

#include "base/AsyncTaskPool.h"
#include "renderer/Image.h"
#include "renderer/Texture2D.h"

namespace engine {

static PixelFormat textureFormat(const Image& image, PixelFormat wanted) {
    return image.getFileType() == Image::Format::ETC ? PixelFormat::RGB888 : wanted;
}

RefPtr<Image> decodeImage(const std::string& fullPath, const ImageOptions& options) {
    auto image = RefPtr<Image>::adopt(new Image);
    if (!image->initWithImageFileThreadSafe(fullPath, options.lowResolution, options.premultiplyAlpha)) return nullptr;
    image->convertTo(textureFormat(*image, options.format));
    return image;
}

void loadInBackground(std::function<RefPtr<Image>()> decode, std::function<void(const Image*)> done) {
    auto image = std::make_shared<RefPtr<Image>>();
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO, [image, decode = std::move(decode)] { *image = decode(); },
        [image, done = std::move(done)] { done(*image); });
}

bool fillTexture(Texture2D& texture, const Image& image, PixelFormat format) {
    texture.setFromETC(image.getFileType() == Image::Format::ETC);
    return texture.initWithImage(&image, textureFormat(image, format));
}

}  // namespace engine
