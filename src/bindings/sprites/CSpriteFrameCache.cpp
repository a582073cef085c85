#include "bindings/nameResults.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "scene/Director.h"
#include "script/ScriptType.h"
#include "sprites/SpriteFrameCache.h"

namespace engine {

static void addFrameSheet(SpriteFrameCache& cache, const std::string& plist, int format) {
    const PixelFormatOverride override(format);
    cache.addSpriteFramesWithFile(plist);
}

static void addSheetAsync(SpriteFrameCache& cache, const std::string& plist, PyObject* callable, int argument,
                          int format) {
    const PixelFormatOverride override(format);
    cache.addSpriteFramesWithFileAsync(
        plist, [callback = ScriptCallback(callable), argument] { callback.call("(i)", argument); });
}

/// Gives the name that the frame got: without one, the file its picture came from.
static PyObject* addFrame(SpriteFrameCache& cache, SpriteFrame* frame, const char* name) {
    if (!frame) Py_RETURN_NONE;
    std::string used = name ? name : "";
    if (!name && frame->getTexture()) used = frame->getTexture()->getFilePath();
    if (used.empty()) {
        PyErr_SetString(PyExc_ValueError, "The frame's texture comes from no file: give it a name");
        return nullptr;
    }
    cache.addSpriteFrame(frame, used);
    return toScript(used);
}

static constexpr ScriptMethod frameCacheMethods[] = {
    function<[] { return SpriteFrameCache::getInstance(); }>("GetInstance"),
    method<"SpriteFrameCache", "addSpriteFramesWithFile",
           [](SpriteFrameCache& cache, const std::string& plist, Opt<int, -1> format) {
               addFrameSheet(cache, plist, format);
           }>("AddSpriteFramesWithFile(plist)", "pixelFormat"),
    method<"SpriteFrameCache", "AddPlistInfoToCache",
           [](SpriteFrameCache& cache, const std::string& plist) { cache.addPlistInfoToCache(plist); }>(
        "AddPlistInfoToCache(plist)")
        .about("Reads a sheet's list ahead of its use."),
    method<"SpriteFrameCache", "addSpriteFramesWithFileAsync",
           [](SpriteFrameCache& cache, const std::string& plist, PyObject* callback, int argument,
              Opt<int, -1> format) { addSheetAsync(cache, plist, callback, argument, format); }>(
        "AddSpriteFramesWithFileAsync(plist, callback, argument)", "pixelFormat"),
    method<"SpriteFrameCache", "AddEmptyFrameIfNotExist",
           [](SpriteFrameCache& cache, const std::string& name, Size size) {
               cache.addEmptyFrameIfNotExist(name, size);
           }>("AddEmptyFrameIfNotExist(name, width, height)")
        .about("A frame that can be shown already, and is filled when its sheet comes."),
    method<"SpriteFrameCache", "getSpriteFrameByName",
           [](SpriteFrameCache& cache, const std::string& name) { return cache.getSpriteFrameByName(name); }>(
        "GetSpriteFrameByName(name)"),
    method<"SpriteFrameCache", "GetPlistPaths",
           [](SpriteFrameCache& cache) { return listOrNone(cache.getPlistPaths()); }>("GetPlistPaths"),
    method<"SpriteFrameCache", "GetFrameNamesOfPlist",
           [](SpriteFrameCache& cache, const std::string& plist) {
               return listOrNone(cache.getFrameNamesOfPlist(plist));
           }>("GetFrameNamesOfPlist(plist)"),
    method<"SpriteFrameCache", "removeSpriteFramesFromFile",
           [](SpriteFrameCache& cache, const std::string& plist) { cache.removeSpriteFramesFromFile(plist); }>(
        "RemoveSpriteFramesFromFile(plist)"),
    function<[] { Director::getInstance()->requestCachePurge(Director::PURGE_SPRITE_FRAMES); }>(
        "RemoveUnusedSpriteFrames"),
    method<"SpriteFrameCache", "RemovePlistInfoCache", [](SpriteFrameCache& cache) { cache.removePlistInfoCache(); }>(
        "RemovePlistInfoCache"),
    method<"SpriteFrameCache", "EnableUsingLowRes",
           [](SpriteFrameCache& cache, bool enabled) { cache.enableUsingLowRes(enabled); }>(
        "EnableUsingLowRes(enabled)")
        .about("Sheets are then loaded at half their size, and look as large as before."),
    method<"SpriteFrameCache", "AddSpriteFrameWithName",
           [](SpriteFrameCache& cache, SpriteFrame* frame, Opt<const char*, nullptr> name) {
               return addFrame(cache, frame, name);
           }>("AddSpriteFrameWithName(frame)", "name"),
    method<"SpriteFrameCache", "RemoveSpriteFrameWithName",
           [](SpriteFrameCache& cache, const std::string& name) { cache.removeSpriteFrameByName(name); }>(
        "RemoveSpriteFrameWithName(name)"),
};

extern ScriptType cSpriteFrameCache;
ScriptType cSpriteFrameCache{
    .name = "CSpriteFrameCache",
    .wraps = &scriptTypeOf<SpriteFrameCache>,
    .methods = frameCacheMethods,
};

}  // namespace engine
