#include "base/log.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"
#include "sprites/animated/AdvanceSprite.h"

namespace engine {

using extension::AdvanceSprite;
extern ScriptType cShaderSprite;

using OptFormat = Opt<int, -1>;

static bool addSheet(AdvanceSprite& sprite, const std::string& name, const std::string& plist, OptFormat format) {
    const PixelFormatOverride override(format);
    return sprite.initWithPlistFile(name, plist);
}

static bool addGif(AdvanceSprite& sprite, const std::string& name, const std::string& file, OptFormat format) {
    const PixelFormatOverride override(format);
    return sprite.initWithGif(name, file);
}

/// A sprite that doesn't load in the background reads the file now, and may leave only the texture for later.
template <bool AsyncTexture>
static bool addConfig(AdvanceSprite& sprite, const std::string& file, OptFormat format) {
    const PixelFormatOverride override(format);
    return sprite.isAsyncEnabled() ? sprite.initWithAnimConfigAsync(file) : sprite.loadAnimConfig(file, AsyncTexture);
}

template <bool RemoveOnEnd>
static void play(AdvanceSprite& sprite, const std::string& name, int loopTimes, PyObject* whenDone) {
    sprite.playAnimation(name, loopTimes, ScriptCallback(whenDone), RemoveOnEnd);
}

static void setKeyFrameCallback(AdvanceSprite& sprite, PyObject* callable) {
    if (!PyCallable_Check(callable)) return log("Can't call SetKeyFrameCallback!!");
    sprite.setKeyFrameCallback(ScriptCallback(callable));
}

static PyObject* getRates(AdvanceSprite& sprite) {
    if (sprite.getAnimations().empty()) Py_RETURN_NONE;
    PyOwned rates(PyDict_New());
    for (const auto& [name, animation] : sprite.getAnimations()) {
        const PyOwned rate(toScript(animation->framesPerSecond));
        if (!rates || !rate || PyDict_SetItemString(rates.get(), name.c_str(), rate.get()) != 0) return nullptr;
    }
    return rates.take();
}

static constexpr ScriptMethod advanceSpriteMethods[] = {
    method<"AdvanceSprite", "InitWithPlistFile", addSheet>("InitWithPlistFile(name, plist)", "pixelFormat"),
    method<"AdvanceSprite", "InitWithGif", addGif>("InitWithGif(name, file)", "pixelFormat"),
    method<"AdvanceSprite", "InitWithAnimConfig", addConfig<false>>("InitWithAnimConfig(file)", "pixelFormat"),
    method<"AdvanceSprite", "AddFramesWithAnimConfig", addConfig<false>>("AddFramesWithAnimConfig(file)",
                                                                         "pixelFormat"),
    method<"AdvanceSprite", "InitWithAnimConfigAsync", addConfig<true>>("InitWithAnimConfigAsync(file)", "pixelFormat"),
    method<"AdvanceSprite", "AddFramesWithAnimConfigAsync", addConfig<true>>("AddFramesWithAnimConfigAsync(file)",
                                                                             "pixelFormat"),
    method<"AdvanceSprite", "FindAnimation",
           [](AdvanceSprite& sprite, const std::string& name) { return sprite.findAnimation(name); }>(
        "FindAnimation(name)"),
    method<"AdvanceSprite", "SetCurAnimation",
           [](AdvanceSprite& sprite, const std::string& name) { return sprite.setCurAnimation(name); }>(
        "SetCurAnimation(name)"),

    method<"AdvanceSprite", "StartAnimation",
           [](AdvanceSprite& sprite, int start, int end, int loopTimes, PyObject* whenDone, int rate, bool pingPong,
              bool removeOnEnd) {
               sprite.startAnimation(start, end, loopTimes, ScriptCallback(whenDone), rate, pingPong, removeOnEnd);
           }>("StartAnimation(firstFrame, lastFrame, times, callback, framesPerSecond, pingPong, removeOnEnd)"),
    method<"AdvanceSprite", "PlayAnimation", play<false>>("PlayAnimation(name, times, callback)")
        .about("A negative number of times never ends."),
    method<"AdvanceSprite", "PlayAnimationAndDelItself", play<true>>(
        "PlayAnimationAndDelItself(name, times, callback)"),
    method<"AdvanceSprite", "stopAnimation", [](AdvanceSprite& sprite) { sprite.stopAnimation(); }>("StopAnimation"),
    method<"AdvanceSprite", "pauseAnimation", [](AdvanceSprite& sprite) { sprite.pause(); }>("PauseAnimation"),
    method<"AdvanceSprite", "resumeAnimation", [](AdvanceSprite& sprite) { sprite.resume(); }>("ResumeAnimation"),
    method<"AdvanceSprite", "SetKeyFrameCallback", setKeyFrameCallback>("SetKeyFrameCallback(callback)"),

    method<"AdvanceSprite", "getCurFrameIndex", [](AdvanceSprite& sprite) { return sprite.getCurFrameIndex(); }>(
        "GetCurFrameIndex"),
    method<"AdvanceSprite", "SetFrameIndex", [](AdvanceSprite& sprite, int index) { sprite.setFrameIndex(index); }>(
        "SetFrameIndex(index)"),
    method<"AdvanceSprite", "GetCurAnimFrameAmount",
           [](AdvanceSprite& sprite) { return sprite.getCurAnimFrameAmount(); }>("GetCurAnimFrameAmount"),
    method<"AdvanceSprite", "GetCurFrameOffset", [](AdvanceSprite& sprite) { return sprite.getCurFrameOffset(); }>(
        "GetCurFrameOffset"),
    method<"AdvanceSprite", "SetTimeScale", [](AdvanceSprite& sprite, float scale) { sprite.setTimeScale(scale); }>(
        "SetTimeScale(scale)"),
    method<"AdvanceSprite", "GetTimeScale", [](AdvanceSprite& sprite) { return sprite.getTimeScale(); }>(
        "GetTimeScale"),
    method<"AdvanceSprite", "GetFramesPerSecondByName",
           [](AdvanceSprite& sprite, const std::optional<std::string>& name) {
               return sprite.getFramesPerSecondByName(name.value_or(""));
           }>("GetFramesPerSecondByName", "animName"),
    method<"AdvanceSprite", "GetFramesPerSecondDict", getRates>("GetFramesPerSecondDict"),
};

extern ScriptType cAdvanceSprite;
ScriptType cAdvanceSprite{
    .name = "CAdvanceSprite",
    .wraps = &scriptTypeOf<AdvanceSprite>,
    .methods = advanceSpriteMethods,
    .ancestor = &cShaderSprite,
    .creator = creator<[](AnyArguments) { return AdvanceSprite::create(); }>(),
};

}  // namespace engine
