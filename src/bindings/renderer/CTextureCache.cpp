#include "renderer/textures/TextureCache.h"

#include "renderer/textures/PixelFormatOverride.h"
#include "scene/Director.h"
#include "script/ScriptType.h"

namespace engine {

static Texture2D* addImage(TextureCache& cache, const std::string& file, Opt<int, -1> format, Opt<bool> lowResolution) {
    const PixelFormatOverride override(format);
    return cache.addImageEX(file, Texture2D::getDefaultAlphaPixelFormat(), false, lowResolution, false);
}

static void addImageAsync(TextureCache& cache, const std::string& file, PyObject* callback, int tag,
                          Opt<int, -1> format, Opt<bool> lowResolution) {
    const PixelFormatOverride override(format);
    cache.addImageAsyncForScript(file, callback, tag, lowResolution);
}

static constexpr ScriptMethod textureCacheMethods[] = {
    function<[] { return Director::getInstance()->getTextureCache(); }>("GetInstance"),
    method<"TextureCache", "addImage", addImage>("AddImage(file)", "pixelFormat", "lowRes"),
    method<"TextureCache", "addImageAsync", addImageAsync>("AddImageAsync(file, callback, argument)", "pixelFormat",
                                                           "lowRes"),
    function<[] { Director::getInstance()->requestCachePurge(Director::PURGE_TEXTURES); }>("RemoveUnusedTextures"),
    method<"TextureCache", "getTextureForKey",
           [](TextureCache& cache, const std::string& key) { return cache.getTextureForKey(key); }>(
        "GetTextureForKey(key)"),
    method<"TextureCache", "removeTextureForKey",
           [](TextureCache& cache, const std::string& key) { cache.removeTextureForKey(key); }>(
        "RemoveTextureForKey(key)"),
    method<"TextureCache", "addUserTexture",
           [](TextureCache& cache, Texture2D& texture, const std::string& key) {
               return cache.addUserTexture(&texture, key);
           }>("AddUserTexture(texture, key)"),
    method<"TextureCache", "ReloadTextureForKey",
           [](TextureCache& cache, const std::string& key) { cache.reloadTextureForKey(key); }>(
        "ReloadTextureForKey(key)"),
    method<"TextureCache", "ReloadTextureForKeyAsync",
           [](TextureCache& cache, const std::string& key) { cache.reloadTextureForKeyAsync(key); }>(
        "ReloadTextureForKeyAsync(key)"),
};

extern ScriptType cTextureCache;
ScriptType cTextureCache{
    .name = "CTextureCache",
    .wraps = &scriptTypeOf<TextureCache>,
    .methods = textureCacheMethods,
};

}  // namespace engine
