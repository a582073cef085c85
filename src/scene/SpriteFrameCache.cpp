#include "scene/SpriteFrameCache.h"

#include <memory>

#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/Image.h"
#include "renderer/TextureCache.h"
#include "scene/Director.h"

namespace engine {

static SpriteFrameCache* instance = nullptr;

SpriteFrameCache* SpriteFrameCache::getInstance() {
    if (!instance) instance = new SpriteFrameCache;
    return instance;
}

void SpriteFrameCache::destroyInstance() {
    if (!instance) return;
    instance->clearAll();
    instance->release();
    instance = nullptr;
}

static bool isReady(const Texture2D* texture) {
    return texture && texture->getName() != 0;
}
static bool isPkm(const std::string& file) {
    return file.find(".pkm") != std::string::npos;
}

// --- Adding sheets ---

Texture2D* SpriteFrameCache::loadTexture(const std::string& path, bool async) const {
    TextureCache* cache = TextureCache::getInstance();
    if (async) return cache->addImageAsyncWithFormat(path, _useLowRes, {});
    return cache->addImageEX(path, Texture2D::getDefaultAlphaPixelFormat(), false, _useLowRes, false);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, bool async) {
    if (isPlistInfoCached(plist)) return;
    const std::string path = FileUtils::getInstance()->fullPathForFilename(plist);
    const auto known = _sheets.find(plist);
    SpriteSheet fresh;
    if (known == _sheets.end() && !fresh.read(path)) {
        // Formats that the quick reader doesn't know.
        if (fresh.format < 0 || fresh.format > 3) fresh.read(FileUtils::getInstance()->getValueMapFromFile(plist));
        else return;
    }
    const SpriteSheet& sheet = known == _sheets.end() ? fresh : known->second;
    if (addSheet(sheet, sheet.texturePath(path), async)) {
        _loadedFileNames.insert(plist);
    } else {
        logError("Preload plist info failed! %s", plist.c_str());
    }
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, const std::string& textureFile) {
    if (Texture2D* texture = loadTexture(textureFile, false)) addSpriteFramesWithFile(plist, texture);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, Texture2D* texture) {
    if (isPlistInfoCached(plist)) return;
    addSpriteFramesWithDictionary(FileUtils::getInstance()->getValueMapFromFile(plist), texture, _useLowRes);
    _loadedFileNames.insert(plist);
}

static ValueMap toDictionary(const std::string& plistText) {
    return FileUtils::getInstance()->getValueMapFromData(plistText.data(), static_cast<int>(plistText.size()));
}

void SpriteFrameCache::addSpriteFramesWithFileContent(const std::string& plistText, Texture2D* texture) {
    addSpriteFramesWithDictionary(toDictionary(plistText), texture, _useLowRes);
}

void SpriteFrameCache::addSpriteFramesWithDictionary(const ValueMap& dictionary, Texture2D* texture, bool lowRes) {
    SpriteSheet sheet;
    if (sheet.read(dictionary)) addFrames(sheet, texture, lowRes);
}

bool SpriteFrameCache::addSheet(const SpriteSheet& sheet, const std::string& texturePath, bool async) {
    Texture2D* texture = loadTexture(texturePath, async);
    if (texture) addFrames(sheet, texture, _useLowRes);
    return texture;
}

void SpriteFrameCache::addFrames(const SpriteSheet& sheet, Texture2D* texture, bool lowRes) {
    const bool loading = texture && !isReady(texture);
    const bool etcHalf = loading ? isPkm(sheet.texture) : texture && texture->isFromETC();
    if (loading) {
        // Frames and sprites need the size before the picture is there. An ETC picture has its alpha below it.
        const float half = _useLowRes ? 0.5f : 1;
        const float height = isPkm(sheet.texture) ? sheet.size.height * 2 : sheet.size.height;
        texture->setFormatAndSize(isPkm(sheet.texture) ? PixelFormat::RGB888 : PixelFormat::RGBA8888,
                                  static_cast<int>(sheet.size.width * half), static_cast<int>(height * half));
    }
    for (const SpriteSheet::Frame& item : sheet.frames) {
        RefPtr<SpriteFrame> frame = _frames.at(item.name);
        if (frame && frame->getTexture()) continue;
        if (!frame) frame = RefPtr<SpriteFrame>::adopt(new SpriteFrame);
        frame->initWithTexture(texture, item.rect, item.rotated, item.offset, item.originalSize);
        PolygonInfo polygon;
        if (!item.vertices.empty() && makePolygon(polygon, sheet.size, item.originalSize, item.vertices, item.verticesUV,
                                                  item.triangles, etcHalf)) {
            frame->setPolygonInfo(polygon);
        }
        if (item.hasAnchor) frame->setAnchorPoint(item.anchor);
        frame->setLowRes(lowRes);
        _frames.insert(item.name, frame);
        for (const std::string& alias : item.aliases) {
            if (_aliases.contains(alias)) logDebug("engine: WARNING: an alias with name %s already exists", alias.c_str());
            _aliases[alias] = item.name;
        }
    }
}

bool SpriteFrameCache::reloadTexture(const std::string& plist) {
    if (_loadedFileNames.erase(plist) == 0) return false;
    SpriteSheet sheet;
    const std::string path = FileUtils::getInstance()->fullPathForFilename(plist);
    if (!sheet.read(FileUtils::getInstance()->getValueMapFromFile(plist))) return true;
    const std::string texturePath = sheet.texturePath(path);
    TextureCache* cache = TextureCache::getInstance();
    Texture2D* texture = cache->reloadTexture(texturePath) ? cache->getTextureForKey(texturePath) : nullptr;
    if (!texture) return true;
    addFrames(sheet, texture, false);
    _loadedFileNames.insert(plist);
    return true;
}

// --- In the background ---

/// One sheet on its way. Workers and the main thread have it in turns.
struct SpriteFrameCache::SheetLoad {
    std::string plist;
    std::string path;
    std::string texturePath;
    PixelFormat pixelFormat;
    bool lowRes;
    ValueMap dictionary;
    RefPtr<Image> image;
    bool imageLoaded = false;
};

void SpriteFrameCache::addSpriteFramesWithFileAsync(const std::string& plist, std::function<void()> whenDone) {
    if (isPlistInfoCached(plist)) {
        if (whenDone) whenDone();
        return;
    }
    const auto load = std::make_shared<SheetLoad>();
    load->plist = plist;
    load->path = FileUtils::getInstance()->fullPathForFilename(plist);
    load->pixelFormat = Texture2D::getDefaultAlphaPixelFormat();
    load->lowRes = _useLowRes;
    _waiting[load.get()] = std::move(whenDone);
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [load] { load->dictionary = FileUtils::getInstance()->getValueMapFromFullPath(load->path); },
        [load] {
            // A reset drops the cache with everybody who waited.
            if (instance && instance->_waiting.contains(load.get())) instance->continueLoad(load);
        });
}

void SpriteFrameCache::continueLoad(const std::shared_ptr<SheetLoad>& load) {
    SpriteSheet sheet;
    const auto metadata = load->dictionary.find("metadata");
    if (metadata != load->dictionary.end() && metadata->second.getType() == Value::Type::MAP) {
        const ValueMap& information = metadata->second.asValueMap();
        if (const auto name = information.find("textureFileName"); name != information.end()) {
            sheet.texture = name->second.asString();
        }
    }
    load->texturePath = sheet.texturePath(load->path);
    if (Texture2D* texture = TextureCache::getInstance()->getTextureForKey(load->texturePath)) {
        return finishLoad(load, texture);
    }
    load->image = RefPtr<Image>::adopt(new Image);
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [load] { load->imageLoaded = load->image->initWithImageFileThreadSafe(load->texturePath, load->lowRes); },
        [load] {
            if (!instance || !instance->_waiting.contains(load.get())) return;
            Texture2D* texture = nullptr;
            if (load->imageLoaded) {
                texture = TextureCache::getInstance()->addImage(load->image, load->texturePath, load->pixelFormat);
            } else {
                logDebugError("ERROR:SFC:Async Image can not load %s", load->texturePath.c_str());
            }
            instance->finishLoad(load, texture);
        });
}

void SpriteFrameCache::finishLoad(const std::shared_ptr<SheetLoad>& load, Texture2D* texture) {
    if (texture && !isPlistInfoCached(load->plist)) {
        addSpriteFramesWithDictionary(load->dictionary, texture, load->lowRes);
        _loadedFileNames.insert(load->plist);
    }
    const auto waiting = _waiting.extract(load.get());
    if (waiting.mapped()) waiting.mapped()();
}

// --- Single frames ---

void SpriteFrameCache::addEmptyFrameIfNotExist(const std::string& name, const Size& sizeInPixels) {
    if (getSpriteFrameByName(name)) return;
    addSpriteFrame(SpriteFrame::createWithTexture(nullptr, {{0, 0}, sizeInPixels}, false, {}, sizeInPixels), name);
}

SpriteFrame* SpriteFrameCache::getSpriteFrameByName(const std::string& name) const {
    if (SpriteFrame* frame = _frames.at(name)) return frame;
    const auto alias = _aliases.find(name);
    return alias == _aliases.end() ? nullptr : _frames.at(alias->second);
}

// --- Removing ---

void SpriteFrameCache::removeSpriteFrameByName(const std::string& name) {
    if (!getSpriteFrameByName(name)) return;
    if (const auto alias = _aliases.find(name); alias != _aliases.end()) {
        _frames.erase(alias->second);
        _aliases.erase(alias);
    } else {
        _frames.erase(name);
    }
    // Nobody knows which sheet it came from, so any of them may be added again.
    _loadedFileNames.clear();
}

void SpriteFrameCache::removeUnusedSpriteFrames() {
    bool removed = false;
    for (auto frame = _frames.begin(); frame != _frames.end();) {
        const bool unused = frame->second->getReferenceCount() == 1;
        frame = unused ? _frames.erase(frame) : std::next(frame);
        removed = removed || unused;
    }
    if (removed) _loadedFileNames.clear();
}

void SpriteFrameCache::removeFrames(const SpriteSheet& sheet) {
    for (const SpriteSheet::Frame& frame : sheet.frames) _frames.erase(frame.name);
}

void SpriteFrameCache::removeSpriteFramesFromFile(const std::string& plist) {
    SpriteSheet sheet;
    if (!sheet.read(FileUtils::getInstance()->fullPathForFilename(plist))) return;
    removeFrames(sheet);
    _loadedFileNames.erase(plist);
}

void SpriteFrameCache::removeSpriteFramesFromFileContent(const std::string& plistText) {
    const ValueMap dictionary = toDictionary(plistText);
    if (!dictionary.empty()) removeSpriteFramesFromDictionary(dictionary);
}

void SpriteFrameCache::removeSpriteFramesFromDictionary(const ValueMap& dictionary) {
    SpriteSheet sheet;
    if (sheet.read(dictionary)) removeFrames(sheet);
}

void SpriteFrameCache::removeSpriteFramesFromTexture(const Texture2D* texture) {
    for (auto frame = _frames.begin(); frame != _frames.end();) {
        frame = frame->second->getTexture() == texture ? _frames.erase(frame) : std::next(frame);
    }
}

void SpriteFrameCache::clearAll() {
    _frames.clear();
    _aliases.clear();
    _loadedFileNames.clear();
}

// --- Lists ahead of their use ---

void SpriteFrameCache::addPlistInfoToCache(const std::string& plist) {
    if (isPlistInfoCached(plist) || _sheets.contains(plist)) return;
    SpriteSheet sheet;
    if (sheet.read(FileUtils::getInstance()->fullPathForFilename(plist))) {
        _sheets.emplace(plist, std::move(sheet));
    } else {
        logError("Preload plist info failed! %s", plist.c_str());
    }
}

std::vector<std::string> SpriteFrameCache::getPlistPaths() const {
    std::vector<std::string> paths;
    for (const auto& [plist, sheet] : _sheets) paths.push_back(plist);
    return paths;
}

std::vector<std::string> SpriteFrameCache::getFrameNamesOfPlist(const std::string& plist) const {
    std::vector<std::string> names;
    if (const auto found = _sheets.find(plist); found != _sheets.end()) {
        for (const SpriteSheet::Frame& frame : found->second.frames) names.push_back(frame.name);
    }
    return names;
}

}  // namespace engine
