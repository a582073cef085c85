#include "sprites/SpriteFrameCache.h"

#include <cmath>

#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "base/once.h"
#include "files/FileUtils.h"
#include "renderer/SceneView.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/imageLoading.h"
#include "scene/Director.h"

namespace engine {

static SpriteFrameCache* frameCache = nullptr;

SpriteFrameCache* SpriteFrameCache::getInstance() {
    if (frameCache) return frameCache;
    once([] {
        Director::addCachePurge(Director::PURGE_SPRITE_FRAMES, [] { getInstance()->removeUnusedSpriteFrames(); });
        Director::addCachePurge(Director::PURGE_OTHERS, [] { getInstance()->removePlistInfoCache(); });
        Director::addResetStep(ResetStep::SCRIPTS, [] { getInstance()->dropLoads(); });
        Director::addResetStep(ResetStep::CACHES, destroyInstance);
        sceneView.lowResolution = [] { return getInstance()->isUsingLowRes(); };
    });
    return frameCache = new SpriteFrameCache;
}

void SpriteFrameCache::destroyInstance() {
    if (!frameCache) return;
    frameCache->clearAll();
    frameCache->release();
    frameCache = nullptr;
}

static bool isPkm(const std::string& file) {
    return file.find(".pkm") != std::string::npos;
}

void SpriteFrameCache::reportNoSheet(const std::string& plist) {
    if (!_reportedMissing.insert(plist).second) return;
    logError("No sprite sheet: %s is missing, or holds no list of frames", plist.c_str());
}

static ValueMap readDictionary(const std::string& plist) {
    return FileUtils::getInstance()->getValueMapFromFile(plist);
}

// --- Adding sheets ---

Texture2D* SpriteFrameCache::loadTexture(const std::string& path, bool async) const {
    TextureCache* cache = TextureCache::getInstance();
    if (async) return cache->addImageAsyncWithFormat(path, _useLowRes, {});
    return cache->addImageEX(path, Texture2D::getDefaultAlphaPixelFormat(), false, _useLowRes, false);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, bool async) {
    if (isPlistInfoCached(plist)) return;
    if (const auto known = _sheets.find(plist); known != _sheets.end()) return addSheet(known->second, plist, async);
    SpriteSheet sheet;
    // Formats that the quick reader doesn't know are left to the other.
    if (sheet.read(fullPathOf(plist)) || (!sheet.isKnownFormat() && sheet.read(readDictionary(plist)))) {
        addSheet(sheet, plist, async);
    } else {
        reportNoSheet(plist);
    }
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, const std::string& textureFile) {
    if (Texture2D* texture = loadTexture(textureFile, false)) addSpriteFramesWithFile(plist, texture);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, Texture2D* texture) {
    if (isPlistInfoCached(plist)) return;
    SpriteSheet sheet;
    if (!sheet.read(readDictionary(plist))) return reportNoSheet(plist);
    addFrames(sheet, texture, _useLowRes);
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

void SpriteFrameCache::addSheet(const SpriteSheet& sheet, const std::string& plist, bool async) {
    Texture2D* texture = loadTexture(sheet.textureFile(plist), async);
    if (!texture) return logError("Preload plist info failed! %s", plist.c_str());
    addFrames(sheet, texture, _useLowRes);
    _loadedFileNames.insert(plist);
}

/// Frames and sprites need the size before the picture is there. An ETC picture has its alpha below it.
static void announceSize(Texture2D& texture, const SpriteSheet& sheet, bool lowRes) {
    const float half = lowRes ? 0.5f : 1;
    const float height = isPkm(sheet.texture) ? sheet.size.height * 2 : sheet.size.height;
    const auto pixels = [](float length) { return length >= 0 && length <= 65536 ? static_cast<int>(length) : 0; };
    texture.setFormatAndSize(isPkm(sheet.texture) ? PixelFormat::RGB888 : PixelFormat::RGBA8888,
                             pixels(sheet.size.width * half), pixels(height * half));
}

/// Not every picture can be halved, and the cache may have had this one before, either way: its size knows best.
static bool isHalved(const Texture2D& texture, const SpriteSheet& sheet, bool asked) {
    const float width = texture.getContentSizeInPixels().width;
    return width != sheet.size.width && (asked || width == std::floor(sheet.size.width / 2));
}

void SpriteFrameCache::addFrames(const SpriteSheet& sheet, Texture2D* texture, bool lowRes) {
    bool etcHalf = false;
    if (isReady(texture)) {
        etcHalf = texture->isFromETC();
        lowRes = isHalved(*texture, sheet, lowRes);
    } else if (texture) {
        etcHalf = isPkm(sheet.texture);
        announceSize(*texture, sheet, _useLowRes);
    }
    for (const SpriteSheet::Frame& item : sheet.frames) {
        RefPtr<SpriteFrame> frame = _frames.at(item.name);
        if (frame && frame->getTexture()) continue;
        if (!frame) frame = RefPtr<SpriteFrame>::adopt(new SpriteFrame);
        frame->initWithTexture(texture, item.rect, item.rotated, item.offset, item.originalSize);
        PolygonInfo polygon;
        if (initializePolygonInfo(sheet.size, item.originalSize, item.vertices, item.verticesUV, item.triangles,
                                  polygon, etcHalf)) {
            frame->setPolygonInfo(polygon);
        }
        if (item.hasAnchor) frame->setAnchorPoint(item.anchor);
        frame->setLowRes(lowRes);
        _frames.insert(item.name, frame);
        for (const std::string& alias : item.aliases) addAlias(alias, item.name);
    }
}

void SpriteFrameCache::addAlias(const std::string& alias, const std::string& name) {
    if (_aliases.contains(alias)) logDebug("engine: WARNING: an alias with name %s already exists", alias.c_str());
    _aliases[alias] = name;
}

bool SpriteFrameCache::initializePolygonInfo(const Size& textureSize, const Size& spriteSize,
                                             const std::vector<int>& vertices, const std::vector<int>& verticesUV,
                                             const std::vector<int>& triangles, PolygonInfo& polygon, bool etcHalf) {
    const size_t count = vertices.size() / 2;
    if (count == 0 || verticesUV.size() < count * 2 || textureSize.width <= 0 || textureSize.height <= 0) return false;
    const float scale = Director::getInstance()->getContentScaleFactor();
    std::vector<TexturedVertex> mesh(count);
    for (size_t i = 0; i < count; ++i) {
        const float x = static_cast<float>(vertices[i * 2]), y = static_cast<float>(vertices[i * 2 + 1]);
        const float u = static_cast<float>(verticesUV[i * 2]), v = static_cast<float>(verticesUV[i * 2 + 1]);
        mesh[i] = {{x / scale, (spriteSize.height - y) / scale, 0},
                   Color4B::WHITE,
                   {u / textureSize.width, v / textureSize.height * (etcHalf ? 0.5f : 1)}};
    }
    std::vector<uint16_t> indices;
    for (const int index : triangles) {
        if (index < 0 || index > 65535) return false;
        indices.push_back(static_cast<uint16_t>(index));
    }
    polygon.rect = {{0, 0}, spriteSize};
    return polygon.setMesh(std::move(mesh), std::move(indices));
}

bool SpriteFrameCache::reloadTexture(const std::string& plist) {
    if (_loadedFileNames.erase(plist) == 0) return false;
    SpriteSheet sheet;
    if (!sheet.read(readDictionary(plist))) return true;
    const std::string texturePath = sheet.textureFile(plist);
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
    ImageOptions options;
    SpriteSheet sheet;
    bool isRead = false;
};

void SpriteFrameCache::addSpriteFramesWithFileAsync(const std::string& plist, std::function<void()> whenDone) {
    if (isPlistInfoCached(plist)) {
        Texture2D::resetOpaqueDefaultPixelFormat();
        if (whenDone) whenDone();
        return;
    }
    const auto load = std::make_shared<SheetLoad>();
    load->plist = plist;
    load->options = {Texture2D::getDefaultAlphaPixelFormat(), _useLowRes};
    _waiting[load.get()] = std::move(whenDone);
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [load, path = fullPathOf(plist)] {
            load->isRead = load->sheet.read(FileUtils::getInstance()->getValueMapFromFullPath(path));
        },
        [load] {
            if (isWanted(*load)) frameCache->afterDictAsyncLoaded(load);
        });
}

bool SpriteFrameCache::isWanted(const SheetLoad& load) {
    return frameCache && frameCache->_waiting.contains(&load);
}

void SpriteFrameCache::afterDictAsyncLoaded(const std::shared_ptr<SheetLoad>& load) {
    if (!load->isRead) {
        reportNoSheet(load->plist);
        return finishLoad(*load, nullptr);
    }
    const std::string path = fullPathOf(load->sheet.textureFile(load->plist));
    if (Texture2D* texture = TextureCache::getInstance()->getTextureForKey(path)) return finishLoad(*load, texture);
    loadInBackground([path, options = load->options] { return decodeImage(path, options); },
                     [load, path](const Image* image) {
                         if (isWanted(*load)) frameCache->afterImageAsyncLoaded(*load, path, image);
                     });
}

void SpriteFrameCache::afterImageAsyncLoaded(const SheetLoad& load, const std::string& path, const Image* image) {
    if (!image) logDebugError("ERROR:SFC:Async Image can not load %s", path.c_str());
    finishLoad(load, image ? TextureCache::getInstance()->addImage(image, path, load.options.format) : nullptr);
}

void SpriteFrameCache::finishLoad(const SheetLoad& load, Texture2D* texture) {
    if (texture && _loadedFileNames.insert(load.plist).second)
        addFrames(load.sheet, texture, load.options.lowResolution);
    const auto waiting = _waiting.extract(&load);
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

SpriteFrame* SpriteFrameCache::getFrameOrLog(const std::string& name) {
    SpriteFrame* frame = getSpriteFrameByName(name);
    if (!frame && !name.empty() && _reportedMissing.insert(name).second) {
        logError("No sprite frame has the name %s: is its sheet loaded?", name.c_str());
    }
    return frame;
}

// --- Removing ---

void SpriteFrameCache::removeSpriteFrameByName(const std::string& name) {
    if (_frames.erase(name) == 0) return;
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
    if (!sheet.read(fullPathOf(plist)) && !sheet.read(readDictionary(plist))) return;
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
    _reportedMissing.clear();
}

// --- Lists ahead of their use ---

void SpriteFrameCache::addPlistInfoToCache(const std::string& plist) {
    if (isPlistInfoCached(plist) || _sheets.contains(plist)) return;
    SpriteSheet sheet;
    if (sheet.read(fullPathOf(plist))) {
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
