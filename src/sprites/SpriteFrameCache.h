#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "base/Map.h"
#include "base/Ref.h"
#include "base/Value.h"
#include "sprites/SpriteFrame.h"
#include "sprites/SpriteSheet.h"

namespace engine {

/// All sprite frames by name. They come from sprite sheets: a texture and a property list of the pictures in it.
///
/// A frame may be handed out before its sheet is there (addEmptyFrameIfNotExist). The sheet then fills the same frame,
/// and the sprites that show it notice.
class SpriteFrameCache : public Ref {
public:
    static SpriteFrameCache* getInstance();
    static void destroyInstance();

    // --- Sheets. One that was added already is left alone ---
    /// `async` loads the texture in the background; its frames can be used at once.
    void addSpriteFramesWithFile(const std::string& plist, bool async = false);
    void addSpriteFramesWithFile(const std::string& plist, const std::string& textureFile);
    void addSpriteFramesWithFile(const std::string& plist, Texture2D* texture);
    void addSpriteFramesWithFileContent(const std::string& plistText, Texture2D* texture);
    void addSpriteFramesWithDictionary(const ValueMap& dictionary, Texture2D* texture, bool lowRes = false);
    /// Reads list and picture in the background, then calls back, also when they can't be read. At once when the sheet
    /// is here already.
    void addSpriteFramesWithFileAsync(const std::string& plist, std::function<void()> whenDone);
    /// Sheets that are on their way are not added, and nobody is called back.
    void dropLoads() { _waiting.clear(); }
    bool isPlistInfoCached(const std::string& plist) const { return _loadedFileNames.contains(plist); }
    /// Reads the texture's file again.
    bool reloadTexture(const std::string& plist);
    /// Textures of sheets are loaded at half their size; the frames keep theirs.
    void enableUsingLowRes(bool enabled) { _useLowRes = enabled; }
    bool isUsingLowRes() const { return _useLowRes; }

    // --- Single frames ---
    void addSpriteFrame(SpriteFrame* frame, const std::string& name) { _frames.insert(name, frame); }
    void addEmptyFrameIfNotExist(const std::string& name, const Size& sizeInPixels);
    /// Also by alias. Null for an unknown name.
    SpriteFrame* getSpriteFrameByName(const std::string& name) const;
    /// For who must have the frame: an unknown name is logged, the first time.
    SpriteFrame* getFrameOrLog(const std::string& name);

    // --- Removing ---
    void removeSpriteFrameByName(const std::string& name);
    /// Those that only the cache holds.
    void removeUnusedSpriteFrames();
    void removeSpriteFramesFromFile(const std::string& plist);
    void removeSpriteFramesFromFileContent(const std::string& plistText);
    void removeSpriteFramesFromDictionary(const ValueMap& dictionary);
    void removeSpriteFramesFromTexture(const Texture2D* texture);
    void clearAll();

    // --- Lists that are read ahead of their use ---
    void addPlistInfoToCache(const std::string& plist);
    void removePlistInfoCache() { _sheets.clear(); }
    std::vector<std::string> getPlistPaths() const;
    std::vector<std::string> getFrameNamesOfPlist(const std::string& plist) const;

    /// A mesh from pairs of pixels, y counting downwards. False when the lists don't fit together.
    static bool initializePolygonInfo(const Size& textureSize, const Size& spriteSize, const std::vector<int>& vertices,
                                      const std::vector<int>& verticesUV, const std::vector<int>& triangles,
                                      PolygonInfo& polygon, bool etcHalf);

private:
    struct SheetLoad;

    void reportNoSheet(const std::string& plist);
    Texture2D* loadTexture(const std::string& path, bool async) const;
    void addSheet(const SpriteSheet& sheet, const std::string& plist, bool async);
    void addFrames(const SpriteSheet& sheet, Texture2D* texture, bool lowRes);
    void addAlias(const std::string& alias, const std::string& name);
    void removeFrames(const SpriteSheet& sheet);
    static bool isWanted(const SheetLoad& load);
    void afterDictAsyncLoaded(const std::shared_ptr<SheetLoad>& load);
    void afterImageAsyncLoaded(const SheetLoad& load, const std::string& path, const Image* image);
    void finishLoad(const SheetLoad& load, Texture2D* texture);

    Map<std::string, SpriteFrame*> _frames;
    std::unordered_map<std::string, std::string> _aliases;
    std::unordered_set<std::string> _loadedFileNames;
    std::unordered_map<std::string, SpriteSheet> _sheets;
    /// Names of frames and of sheets. A game may ask for them in every frame.
    std::unordered_set<std::string> _reportedMissing;
    /// Who waits for a sheet that is being loaded. The callbacks stay here, since workers must not touch them.
    std::unordered_map<const SheetLoad*, std::function<void()>> _waiting;
    bool _useLowRes = false;
};

}  // namespace engine
