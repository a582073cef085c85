#include "bindings/sys/sysFunctions.h"
#include "network/hostLookUp.h"
#include "platform/Host.h"
#include "platform/machine.h"

// How the machine is connected, and web pages. They open in the player's browser: the web views inside the game, which
// hand devices have, never show up here, and what they were to call is never called.

namespace engine {

static void openUrlInApp(const char* address, Opt<float>, Opt<float>, Opt<bool, true>, Opt<bool, true>, Opt<int, 10>,
                         Opt<PyObject*> whenClosed, Opt<bool>, Opt<bool>, Opt<bool>, Opt<bool, true>) {
    host::openAddress(address);
    answerNow(whenClosed, "()");
}

static constexpr ScriptMethod networkMethods[] = {
    function<[] { return machine::isOnline(); }>("IsEnableWIFI"),
    function<[] { return machine::isOnline(); }>("IsEnableInternet"),
    function<[] { return machine::isOnline(); }>("GetNetworkType"),
    function<[] { return machine::hardwareAddress(); }>("GetMAC"),
    function<[] { return machine::localAddress(); }>("GetLocalIP"),
    function<GetIP>("GetHostByName(host)"),
    function<[](const char* host, PyObject* callback) {
        GetHostByNameThread(host, ScriptCallback::keeping(callback));
    }>("GetHostByNameAsync(host, callback)"),

    function<[](const char* address) { host::openAddress(address); }>("OpenUrl(url)"),
    function<openUrlInApp>("OpenUrlInApp(url)", "width", "height", "useNavBar", "useToolBar", "backgroundFPS",
                           "closeCallback", "useProgress", "portrait", "hideCloseButton", "useCache"),
    function<[](const char*) { return 0; }>("CanOpenUrl(url)"),
    function<[](const char*, const char*) {}>("JumpToApp(app, text)"),
    function<[](const char*, Opt<float>, Opt<float>, Opt<float>, Opt<float>, Opt<PyObject*>, Opt<uint8_t>, Opt<uint8_t>,
                Opt<uint8_t>, Opt<uint8_t>, Opt<PyObject*>, Opt<bool>, Opt<const char*>) {}>(
        "OpenWebView(url)", "posX", "posY", "width", "height", "callback", "bgColorR", "bgColorG", "bgColorB",
        "bgColorA", "webCallback", "useCache", "JSCallbackName"),
    function<[](float, float, float, float) {}>("ChangeWebViewRect(x, y, width, height)"),
    function<[] {}>("CloseWebView"),
    function<[](const char*, PyObject*, PyObject*) {}>("SendParamsToJS(text, argument, callback)"),
    function<[](const char*, Opt<PyObject*>, Opt<bool>, Opt<PyObject*>) {}>("OpenQZPortal(url)", "closeCallback",
                                                                            "isOtherURL", "callback"),
    function<[](const char*, PyObject*, PyObject*) {}>("SendParamsToQZPortalJS(text, argument, callback)"),
};

std::span<const ScriptMethod> networkFunctions() {
    return networkMethods;
}

}  // namespace engine
