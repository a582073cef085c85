#include <cstdlib>
#include <memory>

#include "base/AsyncTaskPool.h"
#include "base/ZipUtils.h"
#include "base/base64.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/Image.h"
#include "renderer/TextureCache.h"
#include "scene/ParticleSystem.h"
#include "scene/SpriteFrameCache.h"

namespace engine {

static std::string folderOf(const std::string& path) {
    return path.substr(0, path.rfind('/') + 1);
}

/// "fire" for "effects/fire.plist"; a name without a folder stays whole.
static std::string nodeNameOf(const std::string& path) {
    if (path.find('/') == std::string::npos || path.find('.') == std::string::npos) return path;
    const std::string name = path.substr(folderOf(path).size());
    return name.substr(0, name.rfind('.'));
}

bool ParticleSystem::initWithFile(const std::string& plist, bool useSpriteFrame) {
    FileUtils* files = FileUtils::getInstance();
    _plistFile = files->fullPathForFilename(plist);
    _isLoaded = false;
    _resState = 0;
    setName(nodeNameOf(plist));
    const std::string folder = folderOf(plist);

    if (isAsyncEnabled()) {
        auto dictionary = std::make_shared<ValueMap>();
        AsyncTaskPool::getInstance()->enqueue(
            AsyncTaskPool::TaskType::IO,
            [dictionary, path = _plistFile] { *dictionary = FileUtils::getInstance()->getValueMapFromFullPath(path); },
            [this, kept = RefPtr<ParticleSystem>(this), dictionary, folder, useSpriteFrame, path = _plistFile] {
                if (path != _plistFile) return;  // Another file has been asked for since.
                if (!readSettings(*dictionary) || !loadTexture(*dictionary, folder, useSpriteFrame)) fail();
            });
        return true;
    }
    const ValueMap dictionary = files->getValueMapFromFullPath(_plistFile);
    return readSettings(dictionary) && loadTexture(dictionary, folder, useSpriteFrame);
}

bool ParticleSystem::initWithDictionary(const ValueMap& dictionary) {
    return readSettings(dictionary) && loadTexture(dictionary, "", false);
}

bool ParticleSystem::readSettings(const ValueMap& dictionary) {
    if (dictionary.empty()) {
        logError("Particles: file not found:%s", _plistFile.c_str());
        return false;
    }
    _simulation.clear();
    _isLoaded = _simulation.settings.read(dictionary);
    if (!_isLoaded) logError("Particles: the settings can't be used:%s", _plistFile.c_str());
    if (!isAsyncEnabled()) _positionType = RELATIVE;
    _simulation.restart();
    return _isLoaded;
}

/// Pictures are taken from the effect's own folder.
static std::string besidePlist(const std::string& name, const std::string& folder) {
    return name.empty() || folder.empty() ? name : folder + name.substr(folderOf(name).size());
}

bool ParticleSystem::loadTexture(const ValueMap& dictionary, const std::string& folder, bool useSpriteFrame) {
    const auto textOf = [&dictionary](const char* key) {
        const auto found = dictionary.find(key);
        return found == dictionary.end() ? std::string() : found->second.asString();
    };
    const std::string name = textOf("textureFileName"), embedded = textOf("textureImageData");
    const std::string path = besidePlist(name, folder);
    _texture = nullptr;
    _spriteFrame = nullptr;

    if (useSpriteFrame) {
        SpriteFrameCache* frames = SpriteFrameCache::getInstance();
        SpriteFrame* frame = frames->getSpriteFrameByName(path);
        if (!frame && path != name) frame = frames->getSpriteFrameByName(name);
        if (frame) {
            setDisplayFrame(frame);
            return true;
        }
        if (path == name) {
            logError("Error : spriteFrame:%s not exist!", path.c_str());
        } else {
            logError("Error : spriteFrame:%s or :%s not exist!", path.c_str(), name.c_str());
        }
    } else if (isAsyncEnabled() && !path.empty()) {
        loadTextureAsync(path, embedded);
        return true;
    } else if (!path.empty() && (embedded.empty() || FileUtils::getInstance()->isFileExist(path))) {
        if (Texture2D* texture = TextureCache::getInstance()->addImage(path)) setTexture(texture);
    }
    if (!_texture) setEmbeddedTexture(embedded, path);
    // An effect that waits for its sprite frame shows nothing, but it is there.
    if (_texture || (useSpriteFrame && embedded.empty())) return true;
    if (path.empty()) {
        logError("Error: ParticleSystemQuad:system without a texture in dir:%s", folder.c_str());
    } else {
        logError("Error: ParticleSystemQuad:%s system without a texture", path.c_str());
    }
    return false;
}

void ParticleSystem::loadTextureAsync(const std::string& path, const std::string& embedded) {
    const auto whenLoaded = [this, kept = RefPtr<ParticleSystem>(this), path, embedded,
                             plist = _plistFile](Texture2D* texture) {
        if (plist != _plistFile) return;
        if (texture) {
            setTexture(texture);
        } else {
            setEmbeddedTexture(embedded, path);
        }
        if (_texture) return;
        logError("Error: ParticleSystemQuad:%s system without a texture", path.c_str());
        fail();
    };
    TextureCache::getInstance()->addImageAsync(path, whenLoaded);
}

/// An image file, packed with gzip and written as base64 text.
void ParticleSystem::setEmbeddedTexture(const std::string& data, const std::string& name) {
    if (data.empty()) return;
    const Data packed = base64Decoded(data);
    if (packed.isNull()) return;
    Data file;
    unsigned char* bytes = nullptr;
    const int64_t size = ZipUtils::inflateMemory(packed.getBytes(), packed.getSize(), &bytes);
    file.fastSet(bytes, size);
    const RefPtr<Image> image = RefPtr<Image>::adopt(new Image);
    if (file.isNull() || !image->initWithImageData(file.getBytes(), file.getSize())) return;
    if (Texture2D* texture = TextureCache::getInstance()->addImage(image, _plistFile + name)) setTexture(texture);
}

}  // namespace engine
