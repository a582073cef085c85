#include "renderer/textures/TextureCache.h"

#include <iterator>

#include "base/Configuration.h"
#include "base/StringUtils.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/image/Image.h"
#include "renderer/textures/imageLoading.h"

namespace engine {

static TextureCache* textureCache = nullptr;

TextureCache* TextureCache::getInstance() {
    if (!textureCache) textureCache = new TextureCache;
    return textureCache;
}

void TextureCache::destroyInstance() {
    if (!textureCache) return;
    textureCache->waitForQuit();
    textureCache->removeAllTextures();
    textureCache->release();
    textureCache = nullptr;
}

std::string TextureCache::getDescription() const {
    return StringUtils::format("<TextureCache | Number of textures = %d>", static_cast<int>(_textures.size()));
}

// --- Files ---

Texture2D* TextureCache::addImage(const std::string& file, bool async) {
    return addImageEX(file, Texture2D::getDefaultAlphaPixelFormat(), false, false, async);
}

Texture2D* TextureCache::addImage(const std::string& file, PixelFormat format) {
    return addImageEX(file, format, false, false, isAsyncEnabled());
}

Texture2D* TextureCache::addImageEX(const std::string& file, PixelFormat format, bool powerOfTwo, bool lowResolution,
                                    bool async) {
    const std::string path = fullPathOf(file);
    if (path.empty()) return nullptr;
    if (Texture2D* cached = _textures.at(path)) {
        // Who can't wait doesn't get a texture that is still empty.
        const bool isUsable = (async || cached->getName()) && (!powerOfTwo || cached->isPowerOfTwo());
        if (isUsable) return cached;
        _textures.erase(path);
    }
    const ImageOptions options{format, lowResolution, Configuration::getInstance()->isImageNeedPremultipliedAlpha()};
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->setPowerOfTwo(powerOfTwo);
    if (async) {
        fillLater(path, texture, options);
    } else if (!fillNow(path, *texture, options)) {
        return nullptr;
    }
    _textures.insert(path, texture);
    return texture;
}

bool TextureCache::fillNow(const std::string& path, Texture2D& texture, const ImageOptions& options) {
    const RefPtr<Image> image = decodeImage(path, options);
    if (!image) {
        logError("Failed initWithImageFile name:%s", path.c_str());
        return false;
    }
    if (fillTexture(texture, *image, options.format)) return true;
    logError("initWithImage err=%d,name:%s\n", texture.getErrorCode(), path.c_str());
    logDebugError("Engine: Couldn't create texture for file:%s in TextureCache", path.c_str());
    return false;
}

void TextureCache::fillLater(const std::string& path, Texture2D* texture, const ImageOptions& options) {
    const auto fill = [cache = RefPtr<TextureCache>(this), path, texture = RefPtr<Texture2D>(texture),
                       format = options.format](const Image* image) {
        if (!image) {
            logError("Failed initWithImageFile name:%s\n", path.c_str());
            texture->markFailed();
        } else if (!fillTexture(*texture, *image, format)) {
            logError("Engine: addImageEX asyncLoad: Couldn't create texture in TextureCache err=%d,name:%s\n",
                     texture->getErrorCode(), path.c_str());
        } else {
            return;
        }
        // Another texture may have taken its place meanwhile, and that one stays.
        cache->removeTexture(texture);
    };
    loadInBackground([path, options] { return decodeImage(path, options); }, fill);
}

// --- Other pictures ---

Texture2D* TextureCache::addImage(const Image* image, const std::string& key, PixelFormat format) {
    if (Texture2D* cached = _textures.at(key)) return cached;
    if (!image) return nullptr;
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (format == PixelFormat::NONE) format = Texture2D::getDefaultAlphaPixelFormat();
    if (!fillTexture(*texture, *image, format)) {
        log("initWithImage3 err=%d,name=%s\n", texture->getErrorCode(), key.c_str());
        return nullptr;
    }
    return addUserTexture(texture, key);
}

Texture2D* TextureCache::addUserTexture(Texture2D* texture, const std::string& key) {
    if (Texture2D* cached = _textures.at(key)) return cached;
    if (texture) _textures.insert(key, texture);
    return texture;
}

// --- By key ---

TextureCache::Textures::const_iterator TextureCache::find(const std::string& key) const {
    const auto found = _textures.find(key);
    return found != _textures.end() ? found : _textures.find(fullPathOf(key));
}

Texture2D* TextureCache::getTextureForKey(const std::string& key) const {
    const auto found = find(key);
    return found == _textures.end() ? nullptr : found->second.get();
}

std::string TextureCache::getTextureFilePath(const Texture2D* texture) const {
    for (const auto& [key, cached] : _textures) {
        if (cached == texture) return key;
    }
    return {};
}

void TextureCache::removeTexture(const Texture2D* texture) {
    for (auto entry = _textures.begin(); entry != _textures.end(); ++entry) {
        if (entry->second != texture) continue;
        _textures.erase(entry);
        return;
    }
}

void TextureCache::removeTextureForKey(const std::string& key) {
    const auto found = find(key);
    if (found != _textures.end()) _textures.erase(found);
}

void TextureCache::removeUnusedTextures() {
    for (auto entry = _textures.begin(); entry != _textures.end();) {
        entry = entry->second->getReferenceCount() == 1 ? _textures.erase(entry) : std::next(entry);
    }
}

// --- Files that have changed ---

bool TextureCache::reloadTexture(const std::string& file) {
    const std::string path = fullPathOf(file);
    if (path.empty()) return false;
    const PixelFormat format = Texture2D::getDefaultAlphaPixelFormat();
    Texture2D* texture = _textures.at(path);
    if (!texture) return addImageEX(path, format, false, false, false);
    const RefPtr<Image> image = decodeImage(path, {format});
    return image && fillTexture(*texture, *image, format);
}

void TextureCache::reloadTextureForKey(const std::string& key) {
    Texture2D* texture = getTextureForKey(key);
    if (!texture) return;
    const PixelFormat format = texture->getPixelFormat();
    if (const RefPtr<Image> image = decodeImage(fullPathOf(key), {format})) fillTexture(*texture, *image, format);
}

void TextureCache::reloadTextureForKeyAsync(const std::string& key) {
    Texture2D* texture = getTextureForKey(key);
    if (!texture) return;
    const ImageOptions options{texture->getPixelFormat()};
    loadInBackground([path = fullPathOf(key), options] { return decodeImage(path, options); },
                     [texture = RefPtr<Texture2D>(texture), options](const Image* image) {
                         if (image) fillTexture(*texture, *image, options.format);
                     });
}

void TextureCache::rekeyTexture(const std::string& oldKey, const std::string& newFile) {
    const auto found = find(oldKey);
    if (found == _textures.end()) return;
    const std::string path = fullPathOf(newFile);
    const PixelFormat format = Texture2D::getDefaultAlphaPixelFormat();
    const RefPtr<Texture2D> texture = found->second;
    const RefPtr<Image> image = decodeImage(path, {format});
    if (!image || !fillTexture(*texture, *image, format)) return;
    _textures.erase(found);
    _textures.insert(path, texture);
}

// --- Reports ---

static uint64_t bitsOf(const Texture2D& texture) {
    return uint64_t(texture.getPixelsWide()) * texture.getPixelsHigh() * texture.getBitsPerPixelForFormat();
}

std::string TextureCache::getCachedTextureInfo() const {
    std::string report;
    uint64_t bytes = 0;
    for (const auto& [key, texture] : _textures) {
        const uint64_t bits = bitsOf(*texture);
        bytes += bits >> 3;
        report += StringUtils::format("\"%s\" rc=%lu id=%lu %lu x %lu @ %ld bpp => %lu KB\n", key.c_str(),
                                      (unsigned long)texture->getReferenceCount(), (unsigned long)texture->getName(),
                                      (unsigned long)texture->getPixelsWide(), (unsigned long)texture->getPixelsHigh(),
                                      (long)texture->getBitsPerPixelForFormat(), (unsigned long)(bits >> 13));
    }
    return report + StringUtils::format("TextureCache dumpDebugInfo: %ld textures, for %lu KB (%.2f MB)\n",
                                        (long)_textures.size(), (unsigned long)(bytes >> 10),
                                        static_cast<float>(bytes) / 1048576);
}

void TextureCache::dumpMemInfo() const {
    static constexpr const char* names[] = {
        "Unknown",           "CSprite",        "CLabelTTF",      "CLabelBMFont", "CAdvanceSprite",
        "CParticleSystem",   "CRenderTexture", "FrameBuffer",    "CSprite3D",    "CTColor",
        "CParticleSystem3D", "Unknown",        "CLabelFreeType", "GIF",          "CScreenShot",
        "Custom1",           "Custom2"};
    int kilobytes[std::size(names)] = {};
    int total = 0;
    for (const auto& [key, texture] : _textures) {
        const int size = static_cast<int>(bitsOf(*texture) >> 13);
        kilobytes[static_cast<int>(texture->getTextureType())] += size;
        total += size;
    }
    for (size_t type = 0; type < std::size(names); ++type) {
        log("dumpMemInfo:TextureType:%s used:%d KB (%.2f MB)", names[type], kilobytes[type],
            static_cast<float>(kilobytes[type]) / 1024);
    }
    log("dumpMemInfo:total Texture Memory:%d KB (%.2f MB)", total, static_cast<float>(total) / 1024);
}

void TextureCache::printTextureList() const {
    for (const auto& [key, texture] : _textures) {
        log("TC:ref%d; w:%d, h:%d; %s; ", texture->getReferenceCount(), texture->getPixelsWide(),
            texture->getPixelsHigh(), key.c_str());
    }
    log("TC:cached %d textures", static_cast<int>(_textures.size()));
}

}  // namespace engine
