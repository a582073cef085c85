#include <cstdlib>

#include "base/engineVersion.h"
#include "bindings/sys/sysFunctions.h"
#include "files/FileUtils.h"
#include "platform/Host.h"
#include "platform/machine.h"
#include "script/interpreter.h"

// The machine, the process, the game's folders.

namespace engine {

/// The same on every machine: games and their servers draw the same numbers with it.
static PyObject* randomByTimes(uint32_t seed, int steps, uint32_t modulus) {
    if (modulus == 0) {
        PyErr_SetString(PyExc_ZeroDivisionError, "the modulus is 0");
        return nullptr;
    }
    uint32_t value = seed;
    for (int i = 0; i < 3; ++i) value = value * 1830832121 + 14613;
    for (int i = 0; i < steps; ++i) value = (value * 10807 + 1269799437) & 0x7FFFFFFF;
    return toScript(static_cast<int32_t>(value % modulus));
}

static PyObject* loadFile(const char* name) {
    const Data content = FileUtils::getInstance()->getDataFromFile(name);
    if (!content.getBytes()) Py_RETURN_NONE;
    return toScript(content.text());
}

static std::string resourceFolder() {
    return FileUtils::getInstance()->getResourceRootPath();
}

static constexpr ScriptMethod machineMethods[] = {
    function<[](const Ref* object) { return object ? object->getReferenceCount() : 0; }>("GetRefCount(object)"),
    function<[] { return std::rand() / 2147483648.0; }>("CCRANDOM_0_1"),
    function<randomByTimes>("RandomByTimes(seed, steps, modulus)"),

    function<[](Opt<bool, false>) { return host::bundleInfo("CFBundleVersion"); }>("GetAppVersion",
                                                                                   "beforeEngineUpdate"),
    function<[] { return engineVersion; }>("GetEngineVersion"),
    function<[] { return machine::systemVersion(); }>("GetSysVersion"),
    function<[] { return machine::model(); }>("GetPlatform"),
    function<[] { return 8; }>("GetPlatformNum"),
    function<[] { return host::pretendedDevice.isIpad; }>("GetIsIpad"),
    function<[] { return host::pretendedDevice.isIphone5; }>("GetIsIphone5"),
    function<[] { return host::languageTag(); }>("GetSysLanguage"),
    function<[] { return host::countryCode(); }>("GetCountryCode"),
    function<[] { return ""; }>("GetCmdLine"),
    function<[](AnyArguments) {}>("SetCmdLine"),

    function<[] { return static_cast<double>(GetTimeOfDayMs()) / 1000; }>("GetTimeIntervalSince1970"),
    function<[] { return 0; }>("GetSysElapsedRealTime"),
    // In KiB.
    function<[] { return machine::usedMemory() / 1024; }>("GetUsedMemory"),
    function<[] { return machine::availableMemory() / 1024; }>("GetAvailableMemory"),
    function<[] { return 0; }>("GetTotalMemory"),
    function<[] { return machine::freeDiskSpace() / 1024; }>("GetDiskFreeSpace"),
    function<[] { return 0; }>("GetDiskTotalSpace"),

    function<[] { return FileUtils::getInstance()->getScriptPath(); }>("GetPyHome"),
    function<[] { return resourceFolder(); }>("GetHomeDirectory"),
    function<[](int) { return resourceFolder(); }>("GetIOSDirectory(kind)"),
    function<[] { return resourceFolder(); }>("GetAppWorkPath"),
    function<[] { return host::bundleFolder() + "/"; }>("GetExecutablePath"),
    function<[](const char* name) { return *name && FileUtils::getInstance()->isFileExist(name); }>("FileExist(file)"),
    function<loadFile>("LoadFile(file)"),

    function<[] { return host::bundleInfo("CFBundleIdentifier"); }>("GetBundleIdentifier"),
    function<[] { return machine::processNames(); }>("GetProcessNames"),
    function<[] { return machine::hostName(); }>("GetComputerName"),
    function<[] { return machine::identity(); }>("GetMacUDID"),
};

std::span<const ScriptMethod> systemFunctions() {
    return machineMethods;
}

}  // namespace engine
