#include "sprites/palettes/TColor.h"

#include "base/Configuration.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/defaultTextures.h"
#include "renderer/textures/imageLoading.h"

namespace engine {

static constexpr PixelFormat maskFormat = PixelFormat::RGBA4444;

void TColor::define(std::shared_ptr<const TColorVector> colors, const std::string& texturePath,
                    const Vec4& subRectangle) {
    _colors = std::move(colors);
    _texturePath = texturePath;
    _subRectangle = subRectangle;
}

const TColorTransform* TColor::getColorVector(const std::string& key) {
    auto found = _transforms.find(key);
    if (found == _transforms.end()) found = _transforms.emplace(key, _colors->choose(key)).first;
    return &found->second;
}

void TColor::setColorVector(const std::string& key, const TColorEntries& entries) {
    _transforms.insert_or_assign(key, TColorTransform(entries));
}

static RefPtr<Image> decodeMaskFile(const std::string& file) {
    return decodeImage(FileUtils::getInstance()->fullPathForFilename(file),
                       {maskFormat, false, Configuration::getInstance()->isImageNeedPremultipliedAlpha()});
}

/// In the game's own format, if it has one, or else as the palette file names it.
static RefPtr<Image> decodeMask(const std::string& path) {
    const std::string& extension = GetDefaultTextureExt();
    if (extension == ".png") return decodeMaskFile(path);
    const std::string preferred = ReplaceFileExt(path, extension);
    const std::string ownExtension = FileUtils::getInstance()->getFileExtension(path);
    RefPtr<Image> image = decodeMaskFile(preferred);
    if (image || ownExtension == extension) return image;
    logDebugError("WARNING--->TColor can not load:%s, now search :%s tex!", preferred.c_str(), ownExtension.c_str());
    return decodeMaskFile(path);
}

static Texture2D* countedAsMask(Texture2D* texture) {
    if (texture) texture->setTextureType(Texture2D::TextureType::T_COLOR);
    return texture;
}

Texture2D* TColor::getTexture() const {
    if (_texturePath.empty()) return nullptr;
    TextureCache* cache = TextureCache::getInstance();
    if (Texture2D* cached = cache->getTextureForKey(_texturePath)) return cached;
    return countedAsMask(cache->addImage(decodeMask(_texturePath), _texturePath, maskFormat));
}

Texture2D* TColor::getTextureAsync() const {
    return _texturePath.empty() ? nullptr : countedAsMask(LoadTextureWithDefaultExtAsync(_texturePath, maskFormat));
}

}  // namespace engine
