#include "platform/Device.h"
#include "bindings/sys/sysFunctions.h"

// Moving and shaking the device in the hand.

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

    function<[](Opt<float, 0.4f> duration) { Device::vibrate(duration); }>("DeviceVibrate", "duration"),
    function<setAccelerometer>("DeviceSetAccelerometerEnabled(enabled)", "interval"),
    function<setGyro>("DeviceSetGyroEnabled(enabled)", "interval"),

};

std::span<const ScriptMethod> deviceFunctions() {
    return deviceMethods;
}

}  // namespace engine
