#pragma once

#include <string>
#include <unordered_map>

#include "base/Map.h"
#include "base/Ref.h"
#include "base/RefPtr.h"
#include "sprites/SpriteFrame.h"
#include "sprites/TextureGrid.h"

namespace engine {

/// Texture grids by key, and the frames filled into them by the name of their file. Main thread only.
class TextureGridCache : public Ref {
public:
    static TextureGridCache* getInstance();
    static void destroyInstance();

    /// Sizes in pixels. A key that is taken gives the grid that has it, whatever its size.
    TextureGrid* addTextureGrid(const std::string& key, int width, int height, int columnPixelWidth, int rowPixelHeight,
                                PixelFormat format);
    TextureGrid* getTextureGridWithKey(const std::string& key) const { return _grids.at(key); }
    /// Its frames stay, and keep it alive.
    void removeTextureGridFromCacheWithKey(const std::string& key) { _grids.erase(key); }

    // The frame that the file has already, in whatever grid, or a new one. Null when it gets no cell.
    SpriteFrame* addSpriteFrameWithFileNameAndTextureGridName(const std::string& file, const std::string& key);
    SpriteFrame* addSpriteFrameWithFileNameAndTextureGrid(const std::string& file, TextureGrid* grid);
    // The frame comes at once and gets its texture later.
    SpriteFrame* addSpriteFrameWithFileNameAndTextureGridNameAsync(const std::string& file, const std::string& key);
    SpriteFrame* addSpriteFrameWithFileNameAndTextureGridAsync(const std::string& file, TextureGrid* grid);

    SpriteFrame* getTextureGridSpriteFrameWithKey(const std::string& file) const;
    /// Frees the cells of the frames that only the cache holds, and tells how many they were.
    int removeUnusedTextureGridCacheSpriteFrames();

private:
    /// A frame without a picture doesn't hold its grid, so the record does.
    struct Filling {
        RefPtr<SpriteFrame> frame;
        RefPtr<TextureGrid> grid;
        TextureGrid::GridPoint cell;
    };
    using Creator = SpriteFrame* (TextureGrid::*)(const std::string& file, TextureGrid::GridPoint* cell);

    TextureGridCache() = default;
    TextureGrid* findGrid(const std::string& key) const;
    SpriteFrame* addSpriteFrame(const std::string& file, TextureGrid* grid, Creator create);

    Map<std::string, TextureGrid*> _grids;
    std::unordered_map<std::string, Filling> _fillings;
};

}  // namespace engine
