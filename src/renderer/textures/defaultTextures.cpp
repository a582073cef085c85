#include "renderer/textures/defaultTextures.h"

#include "base/Configuration.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/SceneView.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/imageLoading.h"

namespace engine {

static const std::string png = ".png";

static std::string& defaultExtension() {
    static std::string extension = png;
    return extension;
}

static std::string withPoint(const std::string& extension) {
    return extension.starts_with('.') ? extension : "." + extension;
}

const std::string& GetDefaultTextureExt() {
    return defaultExtension();
}

void SetDefaultTextureExt(const std::string& extension) {
    defaultExtension() = extension.empty() ? png : withPoint(extension);
}

std::string ReplaceFileExt(const std::string& path, const std::string& extension) {
    const size_t ownExtension = FileUtils::getInstance()->getFileExtension(path).size();
    return path.substr(0, path.size() - ownExtension) + withPoint(extension);
}

static ImageOptions optionsFor(PixelFormat format) {
    return {format, sceneView.lowResolution(), Configuration::getInstance()->isImageNeedPremultipliedAlpha()};
}

Texture2D* LoadTextureWithDefaultExt(const std::string& name) {
    TextureCache* cache = TextureCache::getInstance();
    if (Texture2D* cached = cache->getTextureForKey(name)) return cached;

    const ImageOptions options = optionsFor(Texture2D::getDefaultAlphaPixelFormat());
    RefPtr<Image> image = decodeImage(fullPathOf(name), options);
    if (!image && FileUtils::getInstance()->getFileExtension(name) != png) {
        logDebugError("WARNING--->LoadTextureWithDefaultExt can not load:%s, now search png tex!", name.c_str());
        image = decodeImage(fullPathOf(ReplaceFileExt(name, png)), options);
    }
    if (!image) {
        logDebugError("Engine: LoadTextureWithDefaultExt: failed to load image:%s", name.c_str());
        return nullptr;
    }
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!texture->initWithImage(image, options.format)) {
        logError("Engine: LoadTextureWithDefaultExt: Couldn't create texture err=%d,name:%s\n", texture->getErrorCode(),
                 name.c_str());
        return nullptr;
    }
    return cache->addUserTexture(texture, name);
}

static RefPtr<Image> decodeFirstOf(const std::string& path, const std::string& alternative,
                                   const ImageOptions& options) {
    RefPtr<Image> image = decodeImage(path, options);
    if (image || alternative.empty()) return image;
    logDebugError("WARNING--->LoadTextureWithDefaultExtAsync can not load:%s, now search :%s tex!", path.c_str(),
                  alternative.c_str());
    return decodeImage(alternative, options);
}

Texture2D* LoadTextureWithDefaultExtAsync(const std::string& name, PixelFormat format) {
    TextureCache* cache = TextureCache::getInstance();
    if (Texture2D* cached = cache->getTextureForKey(name)) return cached;

    const std::string& extension = GetDefaultTextureExt();
    std::string path = fullPathOf(name), alternative;
    if (extension != png) {
        const bool isDefault = FileUtils::getInstance()->getFileExtension(name) == extension;
        alternative = isDefault ? fullPathOf(ReplaceFileExt(name, png)) : path;
        path = fullPathOf(ReplaceFileExt(name, extension));
    }
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    cache->addUserTexture(texture, name);

    const ImageOptions options = optionsFor(format);
    const auto fill = [cache = RefPtr<TextureCache>(cache), texture, name, format](const Image* image) {
        if (!image) {
            logDebugError("Engine: ERROR: LoadTextureWithDefaultExtAsync: failed to load image:%s", name.c_str());
        } else if (!texture->initWithImage(image, format)) {
            logError("Engine: ERROR: LoadTextureWithDefaultExtAsync: Couldn't create texture err=%d,name:%s\n",
                     texture->getErrorCode(), name.c_str());
        } else {
            return;
        }
        texture->markFailed();
        cache->removeTexture(texture);
    };
    loadInBackground([path, alternative, options] { return decodeFirstOf(path, alternative, options); }, fill);
    return texture;
}

}  // namespace engine
