#include <optional>
#include <utility>

#include "bindings/sys/sysFunctions.h"

// What does nothing here: it belongs to hand devices, to shops or to other systems. Scripts that were written for those
// run here too. They get the values of a device at rest and a shop's refusal; callbacks that wait for the player are
// never called.

namespace engine {

static const char* getLocalizedString(const char*, Opt<const char*> otherwise, Opt<const char*>) {
    return otherwise ? otherwise : "";
}

static void refuseShop(PyObject* callback) {
    answerNow(callback, "(Bs)", 0, "not support");
}

static PyObject* refuseConsumption(PyObject* callback, PyObject* purchases) {
    const PyOwned list = openSequence(purchases, true);
    if (!list) return nullptr;
    for (Py_ssize_t i = 0; i < PySequence_Fast_GET_SIZE(list.get()); ++i) {
        const char *product, *token;
        if (!PyArg_Parse(PySequence_Fast_GET_ITEM(list.get(), i), "(ss)", &product, &token)) return nullptr;
    }
    refuseShop(callback);
    Py_RETURN_NONE;
}

static void refuseQuery(PyObject* callback, const std::vector<std::string>&) {
    refuseShop(callback);
}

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

static constexpr ScriptMethod notOnDesktopMethods[] = {
    // The game and its machine
    function<[] { return 0; }>("GetIsDevelopVersion"),
    function<getLocalizedString>("GetLocalizedString(key)", "defaultValue", "tableName"),
    function<[](bool) {}>("ChineseUseFontSTXIHEI(enabled)"),
    function<[](AnyArguments) { return PyDict_New(); }>("GetInfoPlistDict"),
    function<[](PyObject*) {}>("GetServiceNames(unused)"),
    function<[](const char*) { return 0; }>("CheckInstall(name)"),
    function<[](const char*) { return 0; }>("IsPackageRunning(name)"),
    function<[](const char*) { return ""; }>("CheckIsRunning(name)"),
    function<[](const char*) { return ""; }>("GetFilesInPath(folder)"),
    function<[](AnyArguments) {}>("BrowseAndGetFolderPath"),
    function<[](AnyArguments) {}>("BrowseAndGetSaveFilePath"),
    function<[](bool) {}>("SetDisableBackgroundPaused(enabled)"),
    function<[](AnyArguments) {}>("PrintLeak"),
    function<[](bool, Opt<bool>, Opt<unsigned>, Opt<unsigned>, Opt<bool>) {}>(
        "EnablePrintProcTime(enabled)", "enableAllPrint", "scheduleOverTime", "touchOverTime", "needPrint"),
    function<[] { return PyDict_New(); }>("GetProcTimeInfo"),
    function<[] { return -1; }>("GetRecordDevNum"),
    function<[] { return -1; }>("GetPlayDevNum"),
    function<[](bool) {}>("EnableIdleSleep(enabled)"),
    function<[](const char*, const char*, const std::vector<std::string>&, PyObject*, Opt<bool, false>) {}>(
        "ShowAlertView(title, text, buttons, callback)", "cancelOutside"),

    // Sensors, battery and notifications
    function<[](int) { return 3; }>("GetPermission(kind)"),
    function<[](AnyArguments) { return 0; }>("GetForceTouchAvailable"),
    function<[](Opt<PyObject*>) {}>("RegisterPushNotification", "callback"),
    function<[](int, int, const char*, Opt<bool>, Opt<const char*>, Opt<const char*>, Opt<const char*>) {}>(
        "AddLocalNotification(number1, number2, text)", "useSound", "soundPath", "tag", "title"),
    function<[](const char*) {}>("RemoveLocalNotification(tag)"),
    function<[] {}>("RemoveAllLocalNotifications"),
    function<[](float) {}>("SetScreenBrightness(brightness)"),
    function<[] { return 1.0; }>("GetScreenBrightness"),
    function<[](AnyArguments) {}>("SetDeviceVolume"),
    function<[] { return 0.0; }>("GetDeviceVolume"),
    function<[] { return 0; }>("GetBatteryState"),
    function<[] { return 1.0; }>("GetBatteryLevel"),
    function<[] { return 0.0; }>("GetTemperature"),
    function<[](unsigned) {}>("OpenDeviceSetting(kind)"),
    function<[](const char*) { return 0; }>("SetFileOrDirNotBackUp(file)"),

    // Photos and videos
    function<[](PyObject*, Opt<const char*>, Opt<float>, Opt<float>, Opt<bool>) {}>(
        "FetchLastPhoto(callback)", "saveTexFilePath", "width", "height", "isStrech"),
    function<[](PyObject*, const char*, Opt<float>, Opt<float>, Opt<bool>, Opt<bool>, Opt<int>) {}>(
        "GetImageFromPhotoLibrary(callback, file)", "width", "height", "isStrech", "isEdit", "sourceType"),
    function<[](PyObject*, const char*, int, Opt<float>, Opt<float>, Opt<bool>, Opt<int>) {}>(
        "GetMultiImagesFromPhotoLibrary(callback, folder, count)", "width", "height", "isStrech", "format"),
    function<[](const char*, PyObject*) {}>("SaveImageToPhotoLibrary(file, callback)"),
    function<[](const char*, PyObject* callback) { answerNow(callback, "(Bs)", 0, "not support for this platform"); }>(
        "SaveVideoToPhotoLibrary(file, callback)"),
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

    // Identifiers
    function<[] { return ""; }>("GetIdentifierForVendor"),
    function<[] { return ""; }>("GetIDFA"),
    function<[](const char*) {}>("SetUniqueIdentifierURL(url)"),
    function<[](PyObject*) {}>("GetUniqueIdentifier(callback)"),
    function<[](AnyArguments) {}>("ClearUniqueIdentifier"),
    function<[](bool) {}>("EnableFBAnalysis(enabled)"),

    // Shops and leaderboards
    function<[](int, const char*, const char*, const char*, const char*, PyObject*) {}>(
        "InitPurchaseManager(kind, text1, text2, text3, text4, callback)"),
    function<[](const std::vector<std::string>&, PyObject*) {}>("GetProductList(products, callback)"),
    function<[](const char*, PyObject*) {}>("GetOrderID(product, callback)"),
    function<[](const char*, const char*, const char*) {}>("PayForProduct(product, text1, text2)"),
    function<[] {}>("GetAllUndonePayInfo"),
    function<refuseQuery>("GooglePlayQuery(callback, products)"),
    function<refuseConsumption>("GooglePlayConsume(callback, purchases)"),
    function<refuseQuery>("GetSkuDetails(callback, products)"),
    function<refuseShop>("GetAdvertisingId(callback)"),
    function<[](PyObject* callback, const char*, const char*) {
        if (PyFunction_Check(callback)) refuseShop(callback);
    }>("RequestUrlsFromGooglePlay(callback, text1, text2)"),
    function<[](const char*) {}>("ShowLeaderboard(category)"),
    function<[] {}>("ShowAchievement"),
    function<[](int, int, const char*, int, int, PyObject* callback) {
        answerNow(callback, "(BOO)", 0, Py_None, Py_None);
    }>("RetrieveTopRangePlayerScores(number1, number2, category, number3, number4, callback)"),

    // Android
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

    // Windows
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

std::span<const ScriptMethod> notOnDesktopFunctions() {
    return notOnDesktopMethods;
}

}  // namespace engine
