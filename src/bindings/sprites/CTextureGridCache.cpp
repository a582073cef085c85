#include "sprites/TextureGridCache.h"

#include "script/ScriptType.h"

namespace engine {

static constexpr ScriptMethod gridCacheMethods[] = {
    function<[] { return TextureGridCache::getInstance(); }>("GetInstance"),
    function<[] { TextureGridCache::destroyInstance(); }>("DestroyInstance"),
    method<"TextureGridCache", "AddTextureGrid",
           [](TextureGridCache& cache, const std::string& key, int width, int height, int columnWidth, int rowHeight,
              PixelFormat format) { return cache.addTextureGrid(key, width, height, columnWidth, rowHeight, format); }>(
        "AddTextureGrid(key, width, height, columnWidth, rowHeight, pixelFormat)"),
    method<"TextureGridCache", "GetTextureGridWithKey",
           [](TextureGridCache& cache, const std::string& key) { return cache.getTextureGridWithKey(key); }>(
        "GetTextureGridWithKey(key)"),
    method<"TextureGridCache", "GetTextureGridSpriteFrameWithKey",
           [](TextureGridCache& cache, const std::string& file) {
               return cache.getTextureGridSpriteFrameWithKey(file);
           }>("GetTextureGridSpriteFrameWithKey(file)"),
    method<"TextureGridCache", "AddSpriteFrameWithFileNameAndTextureGridName",
           [](TextureGridCache& cache, const std::string& file, const std::string& key) {
               return cache.addSpriteFrameWithFileNameAndTextureGridName(file, key);
           }>("AddSpriteFrameWithFileNameAndTextureGridName(file, key)"),
    method<"TextureGridCache", "AddSpriteFrameWithFileNameAndTextureGrid",
           [](TextureGridCache& cache, const std::string& file, TextureGrid& grid) {
               return cache.addSpriteFrameWithFileNameAndTextureGrid(file, &grid);
           }>("AddSpriteFrameWithFileNameAndTextureGrid(file, grid)"),
    method<"TextureGridCache", "AddSpriteFrameWithFileNameAndTextureGridNameAsync",
           [](TextureGridCache& cache, const std::string& file, const std::string& key) {
               return cache.addSpriteFrameWithFileNameAndTextureGridNameAsync(file, key);
           }>("AddSpriteFrameWithFileNameAndTextureGridNameAsync(file, key)"),
    method<"TextureGridCache", "AddSpriteFrameWithFileNameAndTextureGridAsync",
           [](TextureGridCache& cache, const std::string& file, TextureGrid& grid) {
               return cache.addSpriteFrameWithFileNameAndTextureGridAsync(file, &grid);
           }>("AddSpriteFrameWithFileNameAndTextureGridAsync(file, grid)"),
    method<"TextureGridCache", "RemoveUnusedTextureGridCacheSpriteFrames",
           [](TextureGridCache& cache, AnyArguments) { return cache.removeUnusedTextureGridCacheSpriteFrames(); }>(
        "RemoveUnusedTextureGridCacheSpriteFrames"),
    method<"TextureGridCache", "RemoveTextureGridFromCacheWithKey",
           [](TextureGridCache& cache, const std::string& key) { cache.removeTextureGridFromCacheWithKey(key); }>(
        "RemoveTextureGridFromCacheWithKey(key)"),
};

extern ScriptType cTextureGridCache;
ScriptType cTextureGridCache{
    .name = "CTextureGridCache",
    .wraps = &scriptTypeOf<TextureGridCache>,
    .methods = gridCacheMethods,
};

}  // namespace engine
