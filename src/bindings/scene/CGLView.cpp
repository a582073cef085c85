#include "base/log.h"
#include "base/mainThread.h"
#include "platform/glfw/GLViewImpl.h"
#include "scene/events/TouchInput.h"
#include "script/ScriptType.h"

namespace engine {

static GLView* createView(const char* name, int width, int height) {
    requireMainThread();
    const Rect rect(0, 0, static_cast<float>(width), static_cast<float>(height));
    return GLViewImpl::createWithRect(name, rect, false, 1);
}

static void simulateTouch(uint8_t type, unsigned index, float x, float y) {
    static constexpr unsigned last = TouchInput::maxTouches - 1;
    if (index > last) {
        logError("ERROR: SendSimulateTouchEvent: id only support maximun 14, clamp to 14 now!");
        index = last;
    }
    TouchInput::getInstance()->sendSimulateTouchEvent(type, static_cast<int>(index), x, y);
}

// There is no on-screen keyboard whose looks could be set.
template <FixedText Operation>
constexpr ScriptMethod unused(const char* name) {
    return method<"GLViewImpl", Operation, [](GLView&, int) {}>(name);
}
template <FixedText Operation>
constexpr ScriptMethod alwaysZero(const char* name) {
    return method<"GLViewImpl", Operation, [](GLView&) { return 0; }>(name);
}

static constexpr ScriptMethod glViewMethods[] = {
    method<"GLViewImpl", "SetDesignResolutionSize",
           [](GLView& view, float width, float height, ResolutionPolicy policy) {
               view.setDesignResolutionSize(width, height, policy);
           }>("SetDesignResolutionSize(width, height, policy)"),
    method<"GLViewImpl", "getDesignResolutionSize", [](GLView& view) { return view.getDesignResolutionSize(); }>(
        "GetDesignResolutionSize"),
    method<"GLViewImpl", "SetAspectRatio", [](GLView&, int, int) {}>("SetAspectRatio(width, height)"),
    method<"GLViewImpl", "SetWindowSizeLimits", [](GLView&, int, int, int, int) {}>(
        "SetWindowSizeLimits(minWidth, minHeight, maxWidth, maxHeight)"),
    method<"GLViewImpl", "SetFrameSize",
           [](GLView& view, float width, float height) { view.setFrameSize(width, height); }>(
        "SetFrameSize(width, height)"),
    method<"GLViewImpl", "getFrameSize", [](GLView& view) { return view.getFrameSize(); }>("GetFrameSize"),
    method<"GLViewImpl", "getFrameSizeInInch", [](GLView& view) { return view.getFrameSizeInInch(); }>(
        "GetFrameSizeInInch"),
    method<"GLViewImpl", "SetViewPortInPoints",
           [](GLView& view, float x, float y, float width, float height) {
               view.setViewPortInPoints(x, y, width, height);
           }>("SetViewPortInPoints(x, y, width, height)"),
    method<"GLViewImpl", "getViewPortRect", [](GLView& view) { return view.getViewPortRect(); }>("GetViewPortRect"),
    method<"GLViewImpl", "SetScissorInPoints",
           [](GLView& view, float x, float y, float width, float height) {
               view.setScissorInPoints(x, y, width, height);
           }>("SetScissorInPoints(x, y, width, height)"),
    method<"GLViewImpl", "GetScissorRect", [](GLView& view) { return view.getScissorRect(); }>("GetScissorRect"),
    method<"GLViewImpl", "GetScale", [](GLView& view) { return Vec2(view.getScaleX(), view.getScaleY()); }>("GetScale"),
    unused<"SetIMEKeyboardType">("SetIMEKeyboardType(kind)"),
    alwaysZero<"getIMEKeyboardType">("GetIMEKeyboardType"),
    unused<"SetIMEKeyboardAppearance">("SetIMEKeyboardAppearance(kind)"),
    alwaysZero<"getIMEKeyboardAppearance">("GetIMEKeyboardAppearance"),
    unused<"SetIMEReturnKeyType">("SetIMEReturnKeyType(kind)"),
    alwaysZero<"getIMEReturnKeyType">("GetIMEReturnKeyType"),
    unused<"SetIMEEnablesReturnKeyAutomatically">("SetIMEEnablesReturnKeyAutomatically(enabled)"),
    alwaysZero<"getIMEEnablesReturnKeyAutomatically">("GetIMEEnablesReturnKeyAutomatically"),
    method<"GLViewImpl", "SetTouchFilterCallback",
           [](GLView&, PyObject* filter) { TouchInput::getInstance()->setTouchFilterCallback(filter); }>(
        "SetTouchFilterCallback(filter)"),
    method<"GLViewImpl", "SetNotUpdateChangedFrameSize", [](GLView& view, bool keep) { view.setKeepDesignSize(keep); }>(
        "SetNotUpdateChangedFrameSize(keep)"),
    method<"GLViewImpl", "SendSimulateTouchEvent",
           [](GLView&, uint8_t type, unsigned index, float x, float y) { simulateTouch(type, index, x, y); }>(
        "SendSimulateTouchEvent(type, index, x, y)"),
};

extern ScriptType cGLView;
ScriptType cGLView{
    .name = "CGLView",
    .wraps = &scriptTypeOf<GLView>,
    .methods = glViewMethods,
    .creator = creator<[](const char* name, int width, int height) { return createView(name, width, height); }>(
        "(name, width, height)"),
    .creationError = "CGLView",
};

}  // namespace engine
