#include <algorithm>
#include <memory>

#include "bindings/sys/sysFunctions.h"
#include "platform/GLView.h"
#include "platform/Host.h"
#include "platform/SharedMemory.h"
#include "platform/machine.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/commands/CustomCommand.h"
#include "renderer/gl.h"
#include "scene/Director.h"

// GL, the desktop, and what only other platforms have: scripts that were written for those run here too.

namespace engine {

static void setCapability(unsigned capability, bool enabled) {
    if (capability == GL_BLEND) return GLStateCache::set(DrawSetting::BLEND, enabled);
    if (capability == GL_CULL_FACE) return GLStateCache::set(DrawSetting::CULL_FACE, enabled);
    if (capability == GL_DEPTH_TEST) return GLStateCache::set(DrawSetting::DEPTH_TEST, enabled);
    enabled ? glEnable(capability) : glDisable(capability);
}

/// When the frame's drawing comes to that order, not at once.
static void queueCapability(unsigned capability, bool enabled, float order) {
    Renderer& renderer = *gameDirector().getRenderer();
    auto command = std::make_unique<CustomCommand>();
    command->init(order);
    command->func = [=] { setCapability(capability, enabled); };
    renderer.addCommand(command.get());
    renderer.addTransientCommand(std::move(command), nullptr);
}

static std::string chooseFile(const char* title, const std::vector<std::string>& endings) {
    GLView* view = gameDirector().getOpenGLView();
    if (view) view->setCursorRevealed(true);
    const std::string path = host::chooseFile(title, endings);
    if (view) view->setCursorRevealed(false);
    return path;
}

/// Games give a description and patterns, such as "*.png;*.jpg".
static std::string chooseByPattern(const char* title, const std::vector<std::string>& filter) {
    const std::string patterns = filter.empty() ? "" : filter[filter.size() > 1 ? 1 : 0];
    std::vector<std::string> endings;
    for (size_t from = 0; (from = patterns.find_first_not_of("*.;", from)) != std::string::npos;) {
        const size_t end = std::min(patterns.find_first_of("*.;", from), patterns.size());
        endings.push_back(patterns.substr(from, end - from));
        from = end;
    }
    return chooseFile(title, endings);
}

/// Scripts know a failure by the interpreter's SystemError, which a null without an error raises.
static PyObject* noneIf(bool success) {
    if (!success) return nullptr;
    Py_RETURN_NONE;
}

static PyObject* readShared(const char* name, int tag) {
    std::string bytes;
    return SharedMemory::getInstance().read(name, tag, bytes) ? toScript(bytes) : nullptr;
}

static constexpr ScriptMethod desktopMethods[] = {
    function<[](unsigned capability, Opt<float> order) { queueCapability(capability, true, order); }>(
        "glEnable(capability)", "globalZ"),
    function<[](unsigned capability, Opt<float> order) { queueCapability(capability, false, order); }>(
        "glDisable(capability)", "globalZ"),
    function<[] { return glGetError(); }>("GetOpenGLErr"),
    function<[] { return reinterpret_cast<const char*>(glGetString(GL_VERSION)); }>("getGLVersion"),

    function<[] { gameWindow().setCursorVisible(false); }>("HideCursor"),
    function<[] { gameWindow().setCursorVisible(true); }>("ShowCursor"),
    function<chooseByPattern>("BrowseAndGetFilePath(title, filter)"),
    function<chooseFile>("MacBrowseAndGetFilePath(title, endings)"),
    function<[](AnyArguments) {}>("BrowseAndGetFolderPath"),
    function<[](AnyArguments) {}>("BrowseAndGetSaveFilePath"),
    function<[] { return machine::hostName(); }>("GetComputerName"),
    function<[] { return machine::identity(); }>("GetMacUDID"),
    function<[] {
        const Size& size = gameWindow().getFrameSize();
        return std::tuple(static_cast<int>(size.width), static_cast<int>(size.height));
    }>("GetMonitorResolution"),
    function<[](bool) {}>("SetDisableBackgroundPaused(enabled)"),
    function<[](AnyArguments) {}>("PrintLeak"),
    function<[](bool, Opt<bool>, Opt<unsigned>, Opt<unsigned>, Opt<bool>) {}>(
        "EnablePrintProcTime(enabled)", "enableAllPrint", "scheduleOverTime", "touchOverTime", "needPrint"),
    function<[] { return PyDict_New(); }>("GetProcTimeInfo"),
    function<[] { return -1; }>("GetRecordDevNum"),
    function<[] { return -1; }>("GetPlayDevNum"),

    function<[](const char*, const char* name, int size) {
        return noneIf(SharedMemory::getInstance().attach(name, size));
    }>("CreateShareMem(unused, name, size)"),
    function<[](AnyArguments) { SharedMemory::getInstance().detach(); }>("DestroyShareMem"),
    function<[](int tag, std::string_view bytes) { return noneIf(SharedMemory::getInstance().write(tag, bytes)); }>(
        "WriteShareMem(tag, data)"),
    function<readShared>("ReadShareMem(name, tag)"),

    function<[] { return ""; }>("GetAndroidId"),
    function<[](int) {}>("GetAndroidInfo(kind)"),
    function<[] {}>("GetAndroidBuildInfo"),
    function<[] { return ""; }>("GetDeviceId"),
    function<[] { return 0; }>("AndroidIsTablet"),
    function<[](const char*) {}>("OpenApk(file)"),
    function<[](const char*) {}>("InstallApk(file)"),
    function<[] { return ""; }>("GetAndroidOSVersion"),
    function<[](bool) {}>("SetAndroidUseAssetFiles(enabled)"),
    function<[] {}>("AndroidCreateShortCut"),
    function<[](const char*) { return 0; }>("AndroidCheckHasFeature(name)"),
    function<[](Opt<bool>) { return -1; }>("GetAppVersionCode", "beforeEngineUpdate"),
    function<[] { return ""; }>("GetExternalStorageDirectory"),
    function<[] { return ""; }>("GetExternalFilesDir"),
    function<[] {}>("GetResMissListByException"),
    function<[](int) { return ""; }>("GetTelephonyInfo(kind)"),
    function<[](const char*) { return "1.0.0"; }>("GetSpecificSDKVersion(name)"),

    function<[] { return std::tuple(0, 0); }>("GetWindowVersion"),
    function<[] { return 0; }>("GetWindowHandle"),
    function<[] { return 1; }>("IsActiveWindow"),
    function<[](Opt<bool>, Opt<const char*>, Opt<const char*>, Opt<const char*>) {}>("HideWindow", "minimizeToTaskBar",
                                                                                     "tip", "info", "iconName"),
    function<[](int, int, int, Opt<int>) {}>("SendMessage(message, number1, number2)", "handle"),
    function<[](bool) {}>("FlashWindow(enabled)"),
    function<[] { return PyList_New(0); }>("GetHideName"),
    function<[](int) { return 0; }>("GetSystemMetrics(kind)"),
    function<[] { return ""; }>("GetDriveProductID"),
    function<[](AnyArguments) { return PyList_New(0); }>("GetDeviceName"),
    function<[] { return 0; }>("GetDriveID"),
    function<[] { return PyList_New(0); }>("GetWindowsName"),
};

std::span<const ScriptMethod> desktopFunctions() {
    return desktopMethods;
}

}  // namespace engine
