#include "app/workingCopy.h"

#include <array>
#include <cstdlib>
#include <filesystem>

#include "base/log.h"
#include "files/flsArchive.h"
#include "files/plainFiles.h"
#include "files/replaceFile.h"
#include "platform/Host.h"

namespace fs = std::filesystem;

namespace engine {

// --- Version files ---

std::string ReadIniValue(const std::string& path, const std::string& key) {
    const std::string start = key + "=";
    for (const std::string& line : readLines(path).value_or(std::vector<std::string>())) {
        if (line.starts_with(start) && line != start) return line.substr(start.size());
    }
    return {};
}

bool WriteIniValue(const std::string& path, const std::string& key, const std::string& value) {
    const auto lines = readLines(path);
    if (!lines) return false;
    const std::string start = key + "=";
    const std::string entry = start + value + "\r\n";
    std::string text;
    bool replaced = false;
    for (const std::string& line : *lines) {
        if (line.starts_with(start)) {
            if (!replaced) text += entry;
            replaced = true;
        } else if (line.size() > 1) {
            text += line + "\r\n";
        }
    }
    if (!replaced) text += entry;
    log("Before Write!\n%s", text.c_str());
    return replaceFile(path, text);
}

static std::array<int, 3> numbersOf(const std::string& version) {
    std::array<int, 3> numbers{};
    size_t position = 0;
    for (int& number : numbers) {
        number = std::atoi(version.c_str() + position);
        position = version.find('.', position);
        if (position == std::string::npos) break;
        position++;
    }
    return numbers;
}

bool IsVersionNewer(const std::string& version, const std::string& than) {
    return !version.empty() && !than.empty() && numbersOf(version) > numbersOf(than);
}

// --- The copy ---

static bool isThere(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

/// Copies a file or a folder beside its place first, and only then takes away what stands there.
static bool copyInto(const std::string& source, const std::string& target, const char* name) {
    const std::string fresh = target + ".new";
    std::error_code error;
    fs::remove_all(fresh, error);
    fs::copy(source, fresh, fs::copy_options::recursive, error);
    if (!error) fs::remove_all(target, error);
    if (!error) fs::rename(fresh, target, error);
    if (error) {
        log("%s", error.message().c_str());
        log("Copy %s error", name);
        fs::remove_all(fresh, error);
        return false;
    }
    log("finish Copy %s", name);
    return true;
}

static void copyWhenMissing(const std::string& source, const std::string& target, const char* name) {
    if (!isThere(target)) copyInto(source, target, name);
}

static void makeFolder(const std::string& path, const char* failure) {
    std::error_code error;
    fs::create_directories(path, error);
    if (error) log("%s %s", failure, error.message().c_str());
}

/// An update can be on its way still.
static bool holdsScripts(const std::string& folder) {
    const std::string archive = folder + "/data.fls";
    std::error_code error;
    std::vector<FlsEntry> entries;
    const bool complete = isThere(archive) ? readFlsDirectory(archive, entries) == FlsError::NONE
                                           : !fs::is_empty(folder, error) && !error;
    if (!complete) log("%s holds no scripts, or half an archive: the old ones stay", folder.c_str());
    return complete;
}

/// The scripts come first: as long as they can't be replaced, the old ones stay with the resources they were made for.
static bool replaceContent(const std::string& source, const std::string& working) {
    if (!holdsScripts(source + "Script")) return false;
    // Whole: a script that the new version no longer has would still be found.
    if (!copyInto(source + "Script", working + "Script", "Script")) return false;
    if (!isThere(working + "Resources")) return true;
    std::error_code error;
    fs::remove_all(working + "Resources", error);
    if (error) {
        log("Delete Resources/ Error %s", error.message().c_str());
        return false;
    }
    log("删除Resources成功!");
    return true;
}

/// Also for a game that brings no version file: every start would else be an update, and drop what was downloaded.
static void recordVersion(const std::string& working, const std::string& key, const std::string& version) {
    if (version.empty()) return;
    const std::string versions = working + "ini/update.ini";
    if (!isThere(versions)) {
        makeFolder(working + "ini", "createDirectoryAtPathError");
        replaceFile(versions, "");
    }
    WriteIniValue(versions, key, version);
}

void CheckVersionAndCopy(const std::string& source, const std::string& working) {
    log("Start Check Version Between app and doc:");
    const std::string versions = working + "ini/update.ini";
    const std::string scriptVersion = ReadIniValue(source + "ini/update.ini", "Version");
    const std::string bundleVersion = host::bundleInfo("CFBundleVersion");
    const std::string copiedBundleVersion = ReadIniValue(versions, "BundleVersion");

    bool update = IsVersionNewer(scriptVersion, ReadIniValue(versions, "Version"));
    if (!update && !bundleVersion.empty()) {
        log("QZ:脚本版本一致，判断app版本!");
        update = copiedBundleVersion.empty() || IsVersionNewer(bundleVersion, copiedBundleVersion);
    }
    const bool isFirstStart = !isThere(working + "Script");
    const bool replaced = update && !isFirstStart && replaceContent(source, working);

    makeFolder(working, "createDirectoryAtPathError");
    log(".app path=%s\ng_WorkingPath=%s", source.c_str(), working.c_str());
    copyWhenMissing(source + "Script", working + "Script", "Script");
    copyWhenMissing(source + "ini", working + "ini", "ini");
    makeFolder(working + "Resources", "createDirectoryResourcesAtPathError");
    copyWhenMissing(source + "Resources/paklist.ini", working + "Resources/paklist.ini", "paklist");

    const bool isCurrent = replaced || (isFirstStart && isThere(working + "Script"));
    const bool lacksIni = isThere(source + "ini") && !isThere(working + "ini");
    if (!update || !isCurrent || lacksIni) return;
    recordVersion(working, "Version", scriptVersion);
    recordVersion(working, "BundleVersion", bundleVersion);
}

}  // namespace engine
