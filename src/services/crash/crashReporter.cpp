#include "services/crash/crashReporter.h"

#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>

#include "base/StringUtils.h"
#include "files/FileUtils.h"
#include "files/plainFiles.h"
#include "files/replaceFile.h"
#include "platform/Host.h"
#include "services/crash/CrashReport.h"
#include "services/crash/crashHandler.h"

namespace engine {

namespace fs = std::filesystem;

/// The oldest first.
static std::vector<fs::path> storedReports(const std::string& folder) {
    std::vector<fs::path> paths;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) paths.push_back(entry.path());
    std::ranges::sort(paths);
    return paths;
}

static bool writeCrashFile(const CrashReport& report, const std::string& folder) {
    const std::string text = report.toText();
    const std::string path = folder + "EngineLog.crash";
    const bool written = replaceFile(path, text, 0600);
    std::printf("-----the last crash-----\n%s-----end of the last crash-----\n", text.c_str());
    std::printf("crash path=%s;\ncrash dir=%s;\n%s\n", path.c_str(), folder.c_str(), written ? "success" : "failed");
    return written;
}

/// Later crashes often follow from the first, so that one is told of.
static void tellOfFirstCrash(const std::vector<fs::path>& reports, const std::string& crashFolder) {
    bool told = false;
    for (const fs::path& path : reports) {
        const auto report = told ? std::nullopt : CrashReport::read(readPlainFile(path).value_or(""));
        if (report) {
            std::printf("-----report-----: %s\n", path.c_str());
            told = writeCrashFile(*report, crashFolder);
            if (!told) return;
        }
        unlink(path.c_str());
    }
}

void installCrashReporter() {
    const std::string crashFolder = FileUtils::getInstance()->getResourceRootPath();
    std::printf("A crash will be told of in %s\n", crashFolder.c_str());
    const std::string folder = host::cachesFolder() + "CrashReports/";
    std::error_code error;
    fs::create_directories(folder, error);
    installCrashHandler(folder + StringUtils::format("%012ld-%d.report", std::time(nullptr), getpid()));
    std::signal(SIGPIPE, SIG_IGN);
    tellOfFirstCrash(storedReports(folder), crashFolder);
}

void uninstallCrashReporter() {
    std::puts("Crashes are no longer recorded");
    uninstallCrashHandler();
}

}  // namespace engine
