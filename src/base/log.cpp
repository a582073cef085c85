#include "base/log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>

#include "base/AsyncTaskPool.h"
#include "base/CLog.h"
#include "base/Scheduler.h"
#include "base/StringUtils.h"

namespace engine {

LogHooks logHooks;

static std::atomic<bool> glErrorCheckEnabled = false;
static std::atomic<bool> logToPythonEnabled = false;
static std::atomic<bool> inNetworkInfoSection = false;

static std::string formatLine(const char* format, va_list arguments) {
    return StringUtils::formatList(format, arguments).substr(0, 16380) + '\n';
}

void logWithArgs(const char* format, va_list arguments) {
    const std::string line = formatLine(format, arguments);
    std::fwrite(line.data(), 1, line.size(), stdout);
    std::fflush(stdout);
    Common::Detail::CLog::getInstance()->Write("%s", line.c_str());
}

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    logWithArgs(format, arguments);
    va_end(arguments);
}

static void reportError(const std::string& text, bool enginePrefix) {
    log("%s", text.c_str());
    if (logHooks.writeErrorFile) logHooks.writeErrorFile(text.c_str(), enginePrefix);
}

void logError(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    reportError(formatLine(format, arguments), true);
    va_end(arguments);
}

void logDebug(const char* format, ...) {
    if (!glErrorCheckEnabled) return;
    va_list arguments;
    va_start(arguments, format);
    logWithArgs(format, arguments);
    va_end(arguments);
}

void logDebugError(const char* format, ...) {
    if (!glErrorCheckEnabled) return;
    va_list arguments;
    va_start(arguments, format);
    reportError(formatLine(format, arguments), true);
    va_end(arguments);
}

bool isGLErrorCheckEnabled() {
    return glErrorCheckEnabled;
}

void setGLErrorCheckEnabled(bool enabled) {
    glErrorCheckEnabled = enabled;
}

void GetGLErrorAndFormatPrint(const char* format, ...) {
    if (!format) return;
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatLine(format, arguments);
    va_end(arguments);
    va_start(arguments, format);
    const unsigned error = va_arg(arguments, unsigned);
    va_end(arguments);
    logError("%s\n", line.c_str());

    // The first few tell where it comes from; after that they would only fill the log.
    static std::atomic<int> reportsWithStack = 0;
    if (reportsWithStack++ < 3) {
        logError("cur Stack:\n");
        if (logHooks.scriptStack) reportError(logHooks.scriptStack(), false);
    }

    constexpr unsigned outOfMemory = 0x0505;
    if (error != outOfMemory) return;
    logError("ERROR: openGL memory not enough, now issue memory warning! \n");
    Scheduler::getMain()->performFunctionInMainThread([] {
        if (logHooks.memoryWarning) logHooks.memoryWarning();
    });
}

bool logToPython(const char* format, ...) {
    if (!logToPythonEnabled || !logHooks.printToScripts) return false;
    va_list arguments;
    va_start(arguments, format);
    std::string line = StringUtils::formatList(format, arguments).substr(0, 4095);
    va_end(arguments);
    std::replace_if(
        line.begin(), line.end(), [](char c) { return c == '\r' || c == '\n'; }, ' ');
    logHooks.printToScripts("[log2py]:" + line);
    return true;
}

void setLogToPythonEnabled(bool enabled) {
    logToPythonEnabled = enabled;
}

void enterNetworkInfoSection() {
    AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::OTHER).waitUntilIdle();
    inNetworkInfoSection = true;
}

void leaveNetworkInfoSection() {
    inNetworkInfoSection = false;
}

bool isInNetworkInfoSection() {
    return inNetworkInfoSection;
}

}  // namespace engine
