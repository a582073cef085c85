#include "platform/Device.h"
#include "bindings/sys/sysFunctions.h"

// Notifications, photos, sensors, volume and battery of hand devices. This machine shows nothing of them: scripts get
// the values of a device at rest, and callbacks that wait for the player are never called.

namespace engine {

static void setAccelerometer(bool enabled, Opt<float, -1.0f> interval) {
    Device::setAccelerometerEnabled(enabled);
    if (enabled && interval > 0) Device::setAccelerometerInterval(interval);
}

static void setGyro(bool enabled, Opt<float, -1.0f> interval) {
    Device::setGyroEnabled(enabled);
    if (enabled && interval > 0) Device::setGyroInterval(interval);
}

static constexpr ScriptMethod deviceMethods[] = {
    function<[](Opt<PyObject*>) {}>("RegisterPushNotification", "callback"),
    function<[](int, int, const char*, Opt<bool>, Opt<const char*>, Opt<const char*>, Opt<const char*>) {}>(
        "AddLocalNotification(number1, number2, text)", "useSound", "soundPath", "tag", "title"),
    function<[](const char*) {}>("RemoveLocalNotification(tag)"),
    function<[] {}>("RemoveAllLocalNotifications"),

    function<[](float) {}>("SetScreenBrightness(brightness)"),
    function<[] { return 1.0; }>("GetScreenBrightness"),
    function<[](Opt<float, 0.4f> duration) { Device::vibrate(duration); }>("DeviceVibrate", "duration"),
    function<setAccelerometer>("DeviceSetAccelerometerEnabled(enabled)", "interval"),
    function<setGyro>("DeviceSetGyroEnabled(enabled)", "interval"),
    function<[](AnyArguments) {}>("SetDeviceVolume"),
    function<[] { return 0.0; }>("GetDeviceVolume"),
    function<[] { return 0; }>("GetBatteryState"),
    function<[] { return 1.0; }>("GetBatteryLevel"),
    function<[] { return 0.0; }>("GetTemperature"),
    function<[](unsigned) {}>("OpenDeviceSetting(kind)"),
    function<[](const char*) { return 0; }>("SetFileOrDirNotBackUp(file)"),

    function<[](PyObject*, Opt<const char*>, Opt<float>, Opt<float>, Opt<bool>) {}>(
        "FetchLastPhoto(callback)", "saveTexFilePath", "width", "height", "isStrech"),
    function<[](PyObject*, const char*, Opt<float>, Opt<float>, Opt<bool>, Opt<bool>, Opt<int>) {}>(
        "GetImageFromPhotoLibrary(callback, file)", "width", "height", "isStrech", "isEdit", "sourceType"),
    function<[](PyObject*, const char*, int, Opt<float>, Opt<float>, Opt<bool>, Opt<int>) {}>(
        "GetMultiImagesFromPhotoLibrary(callback, folder, count)", "width", "height", "isStrech", "format"),
    function<[](const char*, PyObject*) {}>("SaveImageToPhotoLibrary(file, callback)"),
    function<[](const char*, PyObject* callback) { answerNow(callback, "(Bs)", 0, "not support for this platform"); }>(
        "SaveVideoToPhotoLibrary(file, callback)"),
};

std::span<const ScriptMethod> deviceFunctions() {
    return deviceMethods;
}

}  // namespace engine
