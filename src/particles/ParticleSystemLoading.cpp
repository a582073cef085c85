#include <memory>
#include <optional>

#include "base/AsyncTaskPool.h"
#include "base/ZipUtils.h"
#include "base/base64.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/folderOf.h"
#include "particles/ParticleSystem.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "sprites/SpriteFrameCache.h"

namespace engine {

/// "fire" for "effects/fire.plist"; a name without a folder stays whole.
static std::string nodeNameOf(const std::string& path) {
    if (path.find('/') == std::string::npos || path.find('.') == std::string::npos) return path;
    const std::string name = path.substr(folderOf(path).size());
    return name.substr(0, name.rfind('.'));
}

static bool wasFound(const ValueMap& dictionary, const std::string& path) {
    if (dictionary.empty()) logError("Particles: file not found:%s", path.c_str());
    return !dictionary.empty();
}

static std::optional<std::string> textOf(const ValueMap& dictionary, const char* key) {
    const auto found = dictionary.find(key);
    return found == dictionary.end() ? std::nullopt : std::optional(found->second.asString());
}

/// What an effect's file says about its picture.
struct ParticleSystem::PictureSource {
    PictureSource(const ValueMap& dictionary, const std::string& plistFolder)
        : folder(plistFolder),
          name(textOf(dictionary, "textureFileName").value_or("")),
          path(name.empty() || folder.empty() ? name : folder + name.substr(folderOf(name).size())),
          embedded(textOf(dictionary, "textureImageData")) {}

    std::string folder;
    std::string name;
    std::string path;  // Pictures are taken from the effect's own folder.
    std::optional<std::string> embedded;
};

// --- The settings ---

bool ParticleSystem::initWithFile(const std::string& plist, bool useSpriteFrame) {
    const std::string path = FileUtils::getInstance()->fullPathForFilename(plist), folder = folderOf(plist);
    setName(nodeNameOf(plist));
    if (!isAsyncEnabled()) {
        const ValueMap dictionary = FileUtils::getInstance()->getValueMapFromFullPath(path);
        if (!wasFound(dictionary, path)) return false;
        startLoading(path);
        return load(dictionary, folder, useSpriteFrame);
    }
    startLoading(path);
    const auto dictionary = std::make_shared<ValueMap>();
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [dictionary, path] { *dictionary = FileUtils::getInstance()->getValueMapFromFullPath(path); },
        [this, kept = RefPtr<ParticleSystem>(this), loading = _loading, dictionary, folder, useSpriteFrame] {
            if (loading != _loading) return;
            wasFound(*dictionary, _plistFile) ? load(*dictionary, folder, useSpriteFrame) : fail();
        });
    return true;
}

bool ParticleSystem::initWithDictionary(const ValueMap& dictionary) {
    startLoading("");
    return load(dictionary, "", false);
}

/// The effect before ends here, without a word to its finish target.
void ParticleSystem::startLoading(const std::string& plistFile) {
    ++_loading;
    _plistFile = plistFile;
    _simulation.clear();
    _isLoaded = false;
    setAutoRemoveOnFinish(false);
    if (!isAsyncEnabled()) _positionType = RELATIVE;
    setTexture(nullptr);
    unscheduleUpdate();
}

bool ParticleSystem::load(const ValueMap& dictionary, const std::string& folder, bool useSpriteFrame) {
    _isLoaded = _simulation.settings.read(dictionary);
    if (!_isLoaded) {
        logError("Particles: the settings can't be used:%s", _plistFile.c_str());
        return fail();
    }
    _simulation.restart();
    // A picture that was given while the file was read has the cells of the settings before.
    if (_hasPicture) setPicture(_texture);
    const PictureSource source(dictionary, folder);
    return useSpriteFrame ? loadSpriteFrame(source) : loadTexture(source);
}

// --- The picture ---

/// The text is an image file, packed with gzip and written in base64. Effects of one file share the texture.
static Texture2D* embeddedTexture(const std::string& text, const std::string& key) {
    TextureCache* cache = TextureCache::getInstance();
    if (Texture2D* cached = cache->addImage(nullptr, key)) return cached;
    const Data packed = base64Decoded(text);
    if (packed.isNull()) return nullptr;
    Data file;
    unsigned char* bytes = nullptr;
    const int64_t size = ZipUtils::inflateMemory(packed.getBytes(), packed.getSize(), &bytes);
    file.fastSet(bytes, size);
    const RefPtr<Image> image = RefPtr<Image>::adopt(new Image);
    if (file.isNull() || !image->initWithImageData(file.getBytes(), file.getSize())) return nullptr;
    return cache->addImage(image, key);
}

bool ParticleSystem::takeTexture(Texture2D* texture, const PictureSource& source) {
    if (!texture && source.embedded) texture = embeddedTexture(*source.embedded, _plistFile + source.path);
    if (!texture) return false;
    texture->setTextureType(Texture2D::TextureType::PARTICLE_SYSTEM);
    setTexture(texture);
    return true;
}

bool ParticleSystem::loadSpriteFrame(const PictureSource& source) {
    for (const std::string* name : {&source.path, &source.name}) {
        if (SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(*name)) {
            setDisplayFrame(frame);
            return true;
        }
    }
    if (source.path == source.name) {
        logError("Error : spriteFrame:%s not exist!", source.path.c_str());
    } else {
        logError("Error : spriteFrame:%s or :%s not exist!", source.path.c_str(), source.name.c_str());
    }
    if (takeTexture(nullptr, source)) return true;
    fail();
    // It will never show, but scripts get their effect.
    if (!source.embedded) return true;
    if (source.embedded->empty()) {
        log("textureData is empty!");
    } else {
        logError("Error: ParticleSystemQuad:system without textureImageData in dir:%s", source.folder.c_str());
    }
    return false;
}

bool ParticleSystem::loadTexture(const PictureSource& source) {
    const auto take = [this](Texture2D* texture, const PictureSource& from) {
        if (takeTexture(texture, from)) return true;
        if (!from.path.empty()) {
            logError("Error: ParticleSystemQuad:%s system without a texture", from.path.c_str());
        } else if (from.embedded && isAsyncEnabled()) {
            logError("Error: ParticleSystemQuad: initImageData failed:%s", from.folder.c_str());
        } else {
            logError("Error: ParticleSystemQuad:system without a texture in dir:%s", from.folder.c_str());
        }
        return fail();
    };
    // Editors name a file even where they embed the picture: its absence is no error then.
    if (source.path.empty() || (source.embedded && !FileUtils::getInstance()->isFileExist(source.path))) {
        return take(nullptr, source);
    }
    TextureCache* cache = TextureCache::getInstance();
    if (!isAsyncEnabled()) return take(cache->addImage(source.path), source);
    cache->addImageAsync(
        source.path, [this, kept = RefPtr<ParticleSystem>(this), loading = _loading, take, source](Texture2D* texture) {
            if (loading == _loading) take(texture, source);
        });
    return true;
}

}  // namespace engine
