#include <cstdlib>
#include <map>
#include <optional>
#include <utility>

#include "base/Configuration.h"
#include "base/findKeys.h"
#include "base/gbk.h"
#include "base/log.h"
#include "bindings/sys/sysFunctions.h"
#include "network/link/CNetClient.h"
#include "platform/ApplicationProtocol.h"
#include "platform/Device.h"
#include "platform/GLView.h"
#include "platform/Host.h"
#include "platform/machine.h"
#include "renderer/GraphicsCard.h"
#include "renderer/image/Image.h"
#include "renderer/image/qrCode.h"
#include "renderer/textures/Texture2D.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/defaultTextures.h"
#include "scene/Director.h"
#include "script/PythonThread.h"
#include "script/interpreter.h"
#include "services/game/gameCenter.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/animated/AdvanceSpriteCache.h"

// The game's own running: restarts, frames, fonts, the window; and what hand devices record, scan and share.

namespace engine {

// --- Running ---

static void restartGame(Opt<bool, false>, Opt<bool, false>, Opt<float, 1.0f>) {
    ReleaseMainLoop();
    GameCenterReset();
    gameDirector().pause();
    ApplicationProtocol::getInstance()->requestRestart();
}

static void testCrash(Opt<bool, false>) {
    log("ready to test crash");
    std::abort();
}

// --- Texts and fonts ---

static PyObject* setFontNameMap(PyObject* names) {
    PythonThread::waitForTurn();
    std::map<std::string, std::string> replacements;
    if (!PyDict_Check(names)) {
        PyErr_Format(PyExc_TypeError, "a dict of font names is needed, not %.50s", Py_TYPE(names)->tp_name);
        return nullptr;
    }
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(names, &at, &key, &value);) {
        const char *name, *replacement;
        if (!parseArgument(key, "s", &name) || !parseArgument(value, "s", &replacement)) return nullptr;
        replacements[name] = replacement;
    }
    Texture2D::getFontNameMap() = std::move(replacements);
    Py_RETURN_NONE;
}

static Size getTextSize(const char* text, const std::string& font, int size) {
    PythonThread::waitForTurn();
    const auto& names = Texture2D::getFontNameMap();
    const auto replacement = names.find(font);
    return Device::getTextSize(text, replacement == names.end() ? font : replacement->second, size);
}

/// Keys that are no texts are left out.
static PyObject* findKeysInList(const char* text, PyObject* keys, Opt<int, 5> distance) {
    const PyOwned list = openSequence(keys, true);
    if (!list) return nullptr;
    std::vector<std::string> texts;
    for (Py_ssize_t i = 0; i < PySequence_Fast_GET_SIZE(list.get()); ++i) {
        const char* key;
        if (parseArgument(PySequence_Fast_GET_ITEM(list.get(), i), "s", &key)) {
            texts.emplace_back(key);
        } else {
            PyErr_Clear();
        }
    }
    return toScript(findKeys(text, texts, distance));
}

static const char* getLocalizedString(const char*, Opt<const char*> otherwise, Opt<const char*>) {
    return otherwise ? otherwise : "";
}

// --- QR codes ---

static RefPtr<Texture2D> makeQRTexture(const char* text, float size, Opt<const char*>, Opt<float>, Opt<const char*>) {
    if (!(size >= 1 && size <= static_cast<float>(GraphicsCard::getInstance()->getMaxTextureSize()))) return nullptr;
    const int side = static_cast<int>(size);
    int error = 0;
    Data pixels = qrCodePixels(text, side, side, error);
    if (error) logError("ERROR:GenerateQRCode error code:%d", error);
    const auto image = RefPtr<Image>::adopt(new Image);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    const bool made = pixels.getBytes() && image->initWithRawData(std::move(pixels), side, side, false) &&
                      texture->initWithImage(image);
    return made ? texture : nullptr;
}

/// No code is ever found, but only a texture can be searched.
static const char* parseQRTexture(PyObject* wrapper, Opt<int>) {
    Ref* object = nullptr;
    if (!readObject(wrapper, object)) PyErr_Clear();
    return dynamic_cast<Texture2D*>(object) ? "" : nullptr;
}

// --- What hand devices record and share ---

/// Nothing is recorded, but the game hears when it stops that. Never destroyed: it may outlive the interpreter.
static ScriptCallback& recordingStopped = *new ScriptCallback;

static void keepStopCallback(PyObject* callback) {
    recordingStopped = callback ? ScriptCallback::keeping(callback) : ScriptCallback();
}

static int startRecording(const char*, Opt<unsigned>, Opt<float>, Opt<bool>, Opt<bool>, Opt<PyObject*>,
                          Opt<PyObject*> whenStopped, Opt<bool>, Opt<bool>) {
    keepStopCallback(whenStopped);
    return 0;
}

static void stopRecording() {
    std::exchange(recordingStopped, {}).call("()");
}

static void share(Opt<const char*>, Opt<const char*>, Opt<const char*>, const std::optional<std::vector<std::string>>&,
                  Opt<PyObject*> callback) {
    answerNow(callback, "(sBs)", "", 0, "Only support IOS6 or above");
}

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

static constexpr ScriptMethod engineControlMethods[] = {
    function<restartGame>("RestartGame", "reCopyRes", "killProcess", "delayTime"),
    function<[](float seconds) { gameDirector().setExtraDeltaTime(seconds); }>("SetCustomAddDeltaTime(seconds)")
        .about("Added to the time of the next frame alone."),
    function<CNetClient::setCommandsPerCall>("SetProcessSvrCmdNumPerFrame(count)"),
    function<[](bool on) { Configuration::getInstance()->setDebugDrawEnabled(on); }>("EnableDebugDraw(enabled)"),
    function<testCrash>("TestEngineCrash", "forAndroidJava"),
    function<[] { return 0; }>("GetIsDevelopVersion"),

    function<[] { gameDirector().getTextureCache()->dumpMemInfo(); }>("DumpTextureMemInfo"),
    function<[] { gameDirector().getTextureCache()->printTextureList(); }>("PrintCachedTextures"),
    function<[](const char* extension) { SetDefaultTextureExt(extension); }>("SetDefaultTxtExt(extension)"),
    function<[] { return GetDefaultTextureExt(); }>("GetDefaultTxtExt"),
    function<preloadAnimations>("PreloadAdvanceSpriteAsync(name, callback, argument)"),
    function<addAnimationConfig>("AddAdvanceSpriteConfig(name, readSheet)"),
    function<[](const std::string& name) { animationCache().removeAdvanceSpriteConfig(name); }>(
        "RemoveAdvanceSpriteConfig(name)"),
    function<[] { animationCache().removeAllConfigs(); }>("ClearAllAdvanceSpriteConfigs"),

    function<[](const char* name) { gameWindow().setViewName(eitherToUTF8(name)); }>("SetCaption(text)")
        .about("The window's title."),
    function<[](const char* path) { return gameWindow().setIcon(eitherToUTF8(path)); }>("SetIcon(file)"),
    function<setFontNameMap>("SetFontNameMap(names)"),
    function<[](bool) {}>("ChineseUseFontSTXIHEI(enabled)"),
    function<getTextSize>("GetTextSize(text, font, size)"),
    function<findKeysInList>("KeyFind(text, keys)", "distance")
        .about("For chat filters: finds keys that stand one after another, with up to this many characters between two "
               "of them."),
    function<getLocalizedString>("GetLocalizedString(key)", "defaultValue", "tableName"),

    function<[] { return host::bundleInfo("CFBundleIdentifier"); }>("GetBundleIdentifier"),
    function<[](AnyArguments) { return PyDict_New(); }>("GetInfoPlistDict"),
    function<[] { return machine::processNames(); }>("GetProcessNames"),
    function<[](PyObject*) {}>("GetServiceNames(unused)"),
    function<[](const char*) { return 0; }>("CheckInstall(name)"),
    function<[](const char*) { return 0; }>("IsPackageRunning(name)"),
    function<[](const char*) { return ""; }>("CheckIsRunning(name)"),
    function<[](const char*) { return ""; }>("GetFilesInPath(folder)"),
    function<[](int) { return 3; }>("GetPermission(kind)"),
    function<[](AnyArguments) { return 0; }>("GetForceTouchAvailable"),

    function<[](PyObject* callback, Opt<const char*>) { answerNow(callback, "(Bs)", 0, "win32 not support"); }>(
        "OpenQRScanView(callback)", "title"),
    function<makeQRTexture>("GenerateQRImage(text, size)", "thumbPath", "thumbSize", "savePath"),
    function<parseQRTexture>("ParseQRTexture(texture)", "pixelFormat"),

    function<startRecording>("StartRecordVideo(file)", "frameRate", "bitsPerSecond", "isLowRes", "saveAlbum",
                             "callback", "stopCallback", "recordAudio", "useFmod"),
    function<stopRecording>("StopRecordVideo"),
    function<[](PyObject*, PyObject* whenStopped, bool) { keepStopCallback(whenStopped); }>(
        "StartIOSRecordVideo(callback, stopCallback, flag)"),
    function<[] {}>("StopIOSRecordVideo"),
    function<[](const char*) {}>("GetVideoInfo(file)"),
    function<[](const char*, int, Opt<const char*>) {}>("CreateVideoThumbnail(file, number)", "saveThumbPath"),

    function<[](const char*, const char*, const char*, PyObject* callback, Opt<const char*>) {
        answerNow(callback, "(Bs)", 0, "Not support!");
    }>("RepostSinaWeibo(text1, text2, text3, callback)", "appKey"),
    function<share>("OpenIOSShareActivity", "title", "imagePath", "url", "excludeList", "callback"),
};

std::span<const ScriptMethod> engineFunctions() {
    return engineControlMethods;
}

}  // namespace engine
