#include "base/log.h"
#include "platform/Device.h"
#include "platform/FontDefinition.h"
#include "renderer/GraphicsCard.h"
#include "renderer/SceneView.h"
#include "renderer/image/Image.h"
#include "renderer/textures/Texture2D.h"
#include "renderer/textures/imageLoading.h"

// Textures of texts. A text is drawn into an image, on a worker if need be, and the texture is made of that.

namespace engine {

namespace {

struct TextOrder {
    std::string text;
    FontDefinition definition;
    TextAlign alignment;
    PixelFormat format;
    int largestSide;
};

/// In pixels, and with the font that stands in for the one asked for.
FontDefinition forDevice(const FontDefinition& definition) {
    const float scale = sceneView.contentScaleFactor();
    FontDefinition scaled = definition;
    scaled.fontSize = static_cast<int>(static_cast<float>(definition.fontSize) * scale);
    scaled.dimensions = definition.dimensions * scale;
    scaled.strokeSize = definition.strokeSize * scale;
    scaled.shadowEnabled = false;
    const auto& names = Texture2D::getFontNameMap();
    const auto replacement = names.find(definition.fontName);
    if (replacement != names.end()) scaled.fontName = replacement->second;
    return scaled;
}

TextAlign alignmentOf(const FontDefinition& definition) {
    constexpr int vertical[] = {0x10, 0x30, 0x20};
    const int horizontal = definition.horizontalAlignment == 0 ? 1 : definition.horizontalAlignment == 1 ? 3 : 2;
    return static_cast<TextAlign>(vertical[definition.verticalAlignment] | horizontal);
}

/// Null when there is nothing to see or too much. For any thread.
RefPtr<Image> drawText(const TextOrder& order) {
    int width = 0, height = 0;
    bool premultiplied = false;
    Data pixels = Device::getTextureDataForText(order.text.c_str(), order.definition, order.alignment, width, height,
                                                premultiplied);
    if (pixels.isNull()) return nullptr;
    if (width > order.largestSide || height > order.largestSide) {
        logError("Engine: WARNING: Text Image (%u x %u) is bigger than the supported %u x %u", width, height,
                 order.largestSide, order.largestSide);
        return nullptr;
    }
    auto image = RefPtr<Image>::adopt(new Image);
    if (!image->initWithRawData(std::move(pixels), width, height, premultiplied)) return nullptr;
    image->convertTo(order.format);
    return image;
}

}  // namespace

bool Texture2D::initWithString(const char* text, const FontDefinition& definition, bool async) {
    if (!text || !*text || definition.verticalAlignment < 0 || definition.verticalAlignment > 2) return false;
    _textureType = TextureType::LABEL_TTF;

    const PixelFormat format = labelCompressToRGBA4444 ? PixelFormat::RGBA4444 : defaultAlphaPixelFormat;
    const TextOrder order{text, forDevice(definition), alignmentOf(definition), format,
                          GraphicsCard::getInstance()->getMaxTextureSize()};
    if (!async) {
        const RefPtr<Image> image = drawText(order);
        if (image && initWithImage(image, format)) return true;
        if (image) logError("ERROR: initWithString: initWithData failed!");
        logError("ERROR: initWithString:%s failed!", text);
        return false;
    }
    const auto fill = [texture = RefPtr<Texture2D>(this), order](const Image* image) {
        if (!image) {
            logError("ERROR: initWithString:%s Async failed!", order.text.c_str());
            texture->fail(NO_IMAGE);
        } else if (!texture->initWithImage(image, order.format)) {
            logError("ERROR: initWithString: Async initWithData failed!");
        }
    };
    loadInBackground([order] { return drawText(order); }, fill);
    return true;
}

}  // namespace engine
