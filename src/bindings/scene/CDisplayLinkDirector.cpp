#include "base/Configuration.h"
#include "base/Scheduler.h"
#include "platform/GLView.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "scene/events/EventCustom.h"
#include "scene/events/EventDispatcher.h"
#include "script/ScriptType.h"

namespace engine {

/// A script that lets go of the old scene's wrapper must not end the scene while it is still shown.
static void showScene(Director& director, Scene* scene) {
    if (!scene) return;
    if (Scene* running = director.getRunningScene()) {
        if (PyObject* wrapper = running->getPythonObject()) reinterpret_cast<PyWrapper*>(wrapper)->entrusted = true;
    }
    director.replaceScene(scene);
}

static void dispatchCustomEvent(Director& director, const std::string& name, PyObject* data) {
    if (name.empty()) return;
    const auto event = RefPtr<EventCustom>::adopt(new EventCustom(name));
    event->setPyUserData(data == Py_None ? nullptr : data);
    director.getEventDispatcher()->dispatchEvent(event);
}

static PyObject* getConfigInfo(const std::string& key) {
    const Value value = Configuration::getInstance()->getValue(key);
    switch (value.getType()) {
        case Value::Type::BYTE:
            return toScript(value.asByte());
        case Value::Type::INTEGER:
            return toScript(value.asInt());
        case Value::Type::FLOAT:
        case Value::Type::DOUBLE:
            return toScript(value.asFloat());
        case Value::Type::BOOLEAN:
            return toScript(value.asBool());
        case Value::Type::STRING:
            return toScript(value.asString());
        default:
            Py_RETURN_NONE;
    }
}

static void setConfigInfo(const std::string& key, PyObject* object) {
    Value value;
    if (PyInt_Check(object)) {
        value = static_cast<int>(PyInt_AS_LONG(object));
    } else if (PyString_Check(object)) {
        value = PyString_AS_STRING(object);
    } else if (PyFloat_Check(object)) {
        value = static_cast<float>(PyFloat_AS_DOUBLE(object));
    }
    Configuration::getInstance()->updateDictValue(key, value);
}

/// A desktop never loses its OpenGL context. Any arguments will do, with keywords too.
static PyObject* setAutoRecoverOpenGL(PyObject* self, PyObject*, PyObject*) {
    if (!PyWrapper::enter(self).object) {
        return answerForDeadObject("DisplayLinkDirector", "SetNeedAutoRecoverOpenGL", self);
    }
    Py_RETURN_NONE;
}

/// A method that sets what the scripts hear of.
template <ScriptHooks::Hook Hook, FixedText Name>
constexpr ScriptMethod hook() {
    return method<"DisplayLinkDirector", Name,
                  [](Director& director, PyObject* target) { director.getScriptHooks().set(Hook, target); }>(Name.text);
}

static constexpr ScriptMethod directorMethods[] = {
    function<[] { return Director::getInstance(); }>("GetInstance"),

    // Scenes.
    method<"DisplayLinkDirector", "RunWithScene", [](Director& d, Scene* scene) { showScene(d, scene); }>(
        "RunWithScene(scene)"),
    method<"DisplayLinkDirector", "ReplaceScene", [](Director& d, Scene* scene) { showScene(d, scene); }>(
        "ReplaceScene(scene)"),
    method<"DisplayLinkDirector", "PushScene", [](Director& d, Scene& scene) { d.pushScene(&scene); }>(
        "PushScene(scene)")
        .about("PopScene shows the scene below again, in which no time passes until then."),
    method<"DisplayLinkDirector", "PopScene", [](Director& d) { d.popScene(); }>("PopScene"),
    method<"DisplayLinkDirector", "getRunningScene", [](Director& d) { return d.getRunningScene(); }>(
        "GetRunningScene"),

    // The window.
    method<"DisplayLinkDirector", "getWinSize", [](Director& d) { return d.getWinSize(); }>("GetWinSize"),
    method<"DisplayLinkDirector", "getOpenGLView", [](Director& d) { return d.getOpenGLView(); }>("GetOpenGLView"),
    method<"DisplayLinkDirector", "SetMultiTouchEnabled", [](Director&, bool) {}>("SetMultiTouchEnabled(enabled)"),
    method<"DisplayLinkDirector", "SetProjection", [](Director& d, int kind) { d.setProjection(kind); }>(
        "SetProjection(kind)"),
    method<"DisplayLinkDirector", "SetContentScaleFactor", [](Director& d, float f) { d.setContentScaleFactor(f); }>(
        "SetContentScaleFactor(factor)"),
    method<"DisplayLinkDirector", "GetContentScaleFactor", [](Director& d) { return d.getContentScaleFactor(); }>(
        "GetContentScaleFactor"),
    method<"DisplayLinkDirector", "ConvertUICoordToGL", [](Director& d, Vec2 point) { return d.convertToGL(point); }>(
        "ConvertUICoordToGL(x, y)"),
    method<"DisplayLinkDirector", "GetDeviceOrientation", [](Director& d) { return d.getDeviceOrientation(); }>(
        "GetDeviceOrientation"),

    // The frame.
    method<"DisplayLinkDirector", "SetAnimationInterval", [](Director& d, float s) { d.setAnimationInterval(s); }>(
        "SetAnimationInterval(seconds)")
        .about("How long a frame takes: 1.0 / 60."),
    method<"DisplayLinkDirector", "GetAnimationInterval", [](Director& d) { return d.getAnimationInterval(); }>(
        "GetAnimationInterval"),
    method<"DisplayLinkDirector", "startAnimation", [](Director& d) { d.startAnimation(); }>("StartAnimation"),
    method<"DisplayLinkDirector", "stopAnimation", [](Director& d) { d.stopAnimation(); }>("StopAnimation"),
    method<"DisplayLinkDirector", "getScheduler", [](Director& d) { return d.getScheduler(); }>("GetScheduler"),
    method<"DisplayLinkDirector", "SetDisplayStats", [](Director& d, bool on) { d.setDisplayStats(on); }>(
        "SetDisplayStats(shown)"),
    method<"DisplayLinkDirector", "SetNotRender", [](Director& d, bool on) { d.setNotRender(on); }>(
        "SetNotRender(skipped)"),
    method<"DisplayLinkDirector", "SetNotSwapBuffer", [](Director& d, bool on) { d.setNotSwapBuffer(on); }>(
        "SetNotSwapBuffer(skipped)"),
    method<"DisplayLinkDirector", "RenderSceneAndSwapBuffer", [](Director& d) { d.renderSceneAndSwapBuffer(); }>(
        "RenderSceneAndSwapBuffer"),
    method<"DisplayLinkDirector", "SetCullEnabled",
           [](Director& d, bool on, uint8_t side) { d.setCullEnabled(on, side); }>("SetCullEnabled(enabled, side)"),

    // What scripts hear of.
    hook<ScriptHooks::ENTER_BACKGROUND, "SetAppEnterBackTarget(target)">(),
    hook<ScriptHooks::ENTER_FOREGROUND, "SetAppEnterForeTarget(target)">(),
    hook<ScriptHooks::WILL_TERMINATE, "SetAppWillTerminateTarget(target)">(),
    hook<ScriptHooks::BACKGROUND_FETCH, "SetAppBackgroundFetchTarget(target)">(),
    hook<ScriptHooks::OPEN_URL, "SetOpenUrlCallbackTarget(target)">(),
    hook<ScriptHooks::TOUCH_SHORTCUT, "Set3dTouchShortcutCallback(target)">(),
    hook<ScriptHooks::FRAME_OVER_TIME, "SetFrameOverTimeCallback(target)">(),
    hook<ScriptHooks::AUDIO_SESSION_INTERRUPT, "SetAudioSessionInterruptTarget(target)">(),
    method<"DisplayLinkDirector", "SetReceiveMemoryWarningTarget",
           [](Director& d, PyObject* target, Opt<bool, true> removeTextures) {
               d.setRemoveUnusedTexturesOnMemoryWarning(removeTextures);
               d.getScriptHooks().set(ScriptHooks::MEMORY_WARNING, target);
           }>("SetReceiveMemoryWarningTarget(target)", "removeUnusedTex"),
    method<"DisplayLinkDirector", "EnableFrameOverTimeCheck",
           [](Director& d, bool on, float seconds) { d.getScriptHooks().enableFrameOverTimeCheck(on, seconds); }>(
        "EnableFrameOverTimeCheck(enabled, seconds)"),
    method<"DisplayLinkDirector", "SetKeyPressedTarget",
           [](Director& d, PyObject* target) { d.getScriptHooks().setKeyPressedTarget(target); }>(
        "SetKeyPressedTarget(target)")
        .about("Calls the target's OnKeyPressed(code), OnAltAndKeyPressed(code) and OnCtrlAndKeyPressed(code)."),
    method<"DisplayLinkDirector", "RemoveKeyPressedTarget",
           [](Director& d) { d.getScriptHooks().setKeyPressedTarget(nullptr); }>("RemoveKeyPressedTarget"),
    method<"DisplayLinkDirector", "SetMouseScrollTarget",
           [](Director& d, PyObject* target) { d.getScriptHooks().setMouseScrollTarget(target); }>(
        "SetMouseScrollTarget(target)")
        .about("Calls the target's OnMouseScroll(x, y)."),
    method<"DisplayLinkDirector", "RemoveMouseScrollTarget",
           [](Director& d) { d.getScriptHooks().setMouseScrollTarget(nullptr); }>("RemoveMouseScrollTarget"),
    method<"DisplayLinkDirector", "GetPushToken", [](Director& d) { return d.getScriptHooks().getPushToken(); }>(
        "GetPushToken"),

    // Events.
    method<"DisplayLinkDirector", "AddEventListenerWithFixPriority",
           [](Director& d, EventListener* listener, int priority) {
               d.getEventDispatcher()->addEventListenerWithFixedPriority(listener, priority);
           }>("AddEventListenerWithFixPriority(listener, priority)"),
    method<"DisplayLinkDirector", "AddEventListenerWithSceneGraphPriority",
           [](Director& d, EventListener& listener, Node& node) {
               d.getEventDispatcher()->addEventListenerWithSceneGraphPriority(&listener, &node);
           }>("AddEventListenerWithSceneGraphPriority(listener, node)"),
    method<"DisplayLinkDirector", "RemoveEventListener",
           [](Director& d, EventListener* listener) { d.getEventDispatcher()->removeEventListener(listener); }>(
        "RemoveEventListener(listener)"),
    method<"DisplayLinkDirector", "DispatchCustomEvent",
           [](Director& d, const std::string& name, PyObject* data) { dispatchCustomEvent(d, name, data); }>(
        "DispatchCustomEvent(name, data)"),

    // Textures and settings.
    method<"DisplayLinkDirector", "SetTexParamsAntiAlias", [](Director& d, bool on) { d.setTextureAntiAlias(on); }>(
        "SetTexParamsAntiAlias(enabled)"),
    method<"DisplayLinkDirector", "IsTexParamsAntiAlias", [](Director& d) { return d.isTextureAntiAlias(); }>(
        "IsTexParamsAntiAlias"),
    method<"DisplayLinkDirector", "SetDefaultTexturePixelFormat",
           [](Director&, int format) { Texture2D::setDefaultAlphaPixelFormat(static_cast<PixelFormat>(format)); }>(
        "SetDefaultTexturePixelFormat(format)"),
    method<"DisplayLinkDirector", "GetDefaultTexturePixelFormat",
           [](Director&) { return Texture2D::getDefaultAlphaPixelFormat(); }>("GetDefaultTexturePixelFormat"),
    method<"DisplayLinkDirector", "SetIsLabelCompressToRGBA4444",
           [](Director&, bool on) { Texture2D::setLabelCompressToRGBA4444(on); }>(
        "SetIsLabelCompressToRGBA4444(enabled)"),
    method<"DisplayLinkDirector", "SetImageNeedPremultipliedAlpha",
           [](Director&, bool on) { Configuration::getInstance()->setImageNeedPremultipliedAlpha(on); }>(
        "SetImageNeedPremultipliedAlpha(enabled)"),
    method<"DisplayLinkDirector", "GetConfigInfo",
           [](Director&, const std::string& key) { return getConfigInfo(key); }>("GetConfigInfo(key)"),
    method<"DisplayLinkDirector", "SetConfigInfo",
           [](Director&, const std::string& key, PyObject* value) { setConfigInfo(key, value); }>(
        "SetConfigInfo(key, value)"),
    plainMethod("SetAutoRecoverOpenGL", setAutoRecoverOpenGL),
};

extern ScriptType cDisplayLinkDirector;
ScriptType cDisplayLinkDirector{
    .name = "CDisplayLinkDirector",
    .wraps = &scriptTypeOf<Director>,
    .methods = directorMethods,
};

}  // namespace engine
