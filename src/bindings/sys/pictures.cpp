#include "base/log.h"
#include "bindings/sys/sysFunctions.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/defaultTextures.h"
#include "scene/Director.h"
#include "script/PythonThread.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/animated/AdvanceSpriteCache.h"

// The pictures and animations that are kept in memory.

namespace engine {

static extension::AdvanceSpriteCache& animationCache() {
    PythonThread::waitForTurn();
    return *extension::AdvanceSpriteCache::getInstance();
}

static void preloadAnimations(const std::string& name, PyObject* callable, int argument) {
    animationCache().preloadAsync(name, [name, callback = ScriptCallback(callable), argument](const auto& config) {
        if (!config) logError("AdvanceSpriteCache::addAdvanceSpriteConfigAsync Failed! :%s", name.c_str());
        callback.call("(i)", argument);
    });
}

static void addAnimationConfig(const std::string& name, bool readsSheet) {
    const auto config = animationCache().addAdvanceSpriteConfig(name);
    if (!config || !readsSheet || config->plistPath.empty()) return;
    SpriteFrameCache::getInstance()->addPlistInfoToCache(config->plistPath);
}

static constexpr ScriptMethod pictureMethods[] = {
    function<[] { gameDirector().getTextureCache()->dumpMemInfo(); }>("DumpTextureMemInfo"),
    function<[] { gameDirector().getTextureCache()->printTextureList(); }>("PrintCachedTextures"),
    function<[](const char* extension) { SetDefaultTextureExt(extension); }>("SetDefaultTxtExt(extension)"),
    function<[] { return GetDefaultTextureExt(); }>("GetDefaultTxtExt"),

    function<preloadAnimations>("PreloadAdvanceSpriteAsync(name, callback, argument)"),
    function<addAnimationConfig>("AddAdvanceSpriteConfig(name, readSheet)"),
    function<[](const std::string& name) { animationCache().removeAdvanceSpriteConfig(name); }>(
        "RemoveAdvanceSpriteConfig(name)"),
    function<[] { animationCache().removeAllConfigs(); }>("ClearAllAdvanceSpriteConfigs"),
};

std::span<const ScriptMethod> pictureFunctions() {
    return pictureMethods;
}

}  // namespace engine
