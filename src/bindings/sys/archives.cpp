#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "bindings/sys/sysFunctions.h"
#include "files/FileUtils.h"
#include "files/PakSet.h"
#include "files/flsArchive.h"
#include "files/packing.h"
#include "files/pakTools.h"
#include "files/resourceFiles.h"
#include "files/unpackZip.h"
#include "network/Errand.h"

// What update scripts do with archives, and where files are looked for.

namespace engine {

static FileUtils& files() {
    return *FileUtils::getInstance();
}

static std::string pathOf(TextOrNone path) {
    return path ? path.text : "";
}

struct Unpacking {
    std::string archive;
    std::string folder;
    bool overwrite = false;
    bool success = false;
    std::string message = "no folder is named";

    bool run() {
        success = !folder.empty() && unpackZip(archive, folder, overwrite, message);
        if (!success) log("Can't unpack %s: %s", archive.c_str(), message.c_str());
        return success;
    }
};

static bool unpack(TextOrNone archive, TextOrNone folder, bool overwrite) {
    return Unpacking{pathOf(archive), pathOf(folder), overwrite}.run();
}

static void unpackLater(TextOrNone archive, TextOrNone folder, bool overwrite, PyObject* whenDone, PyObject*) {
    const auto errand = Errands<ScriptCallback>::ofScripts().start(ScriptCallback::keeping(whenDone));
    // With the downloads: pictures that load in the background shall not wait for a large update.
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::NETWORK,
        [errand, job = Unpacking{pathOf(archive), pathOf(folder), overwrite}]() mutable {
            job.run();
            errand.finish(
                [job](const ScriptCallback& callback) { callback.call("(Bs)", job.success, job.message.c_str()); });
        });
}

static bool combinePak(const char* target, const char* source) {
    return PackCombin(files().fullPathForFilename(target), files().fullPathForFilename(source));
}

/// In front of all others, also when it is there already.
static void addWorkPath(const std::string& folder) {
    files().removeSearchPath(folder);
    files().addSearchPath(folder, true);
    files().purgeCachedEntries();
}

static constexpr ScriptMethod archiveMethods[] = {
    function<[](TextOrNone base, TextOrNone update, TextOrNone output) {
        return MergeFlsFiles(pathOf(base), pathOf(update), pathOf(output));
    }>("MergeFlsFile(archive, update, output)"),
    function<[](TextOrNone zip, TextOrNone fls) { return ZipToFlsFile(pathOf(zip), pathOf(fls)); }>(
        "Zip2Fls(zip, archive)"),
    function<unpack>("UnZipFile(zip, folder, overwrite)"),
    function<unpackLater>("UnZipFileAsync(zip, folder, overwrite, callback, unused)"),
    function<combinePak>("CombinePak(target, source)"),
    function<[](const char* list) { return loadPakList(files().fullPathForFilename(list), "paks"); }>(
        "LoadPackageFiles(file)"),
    function<[](bool enabled) { CCf_EnableEncryptFiles(enabled); }>("EnableLoadEncryptFiles(enabled)"),
    function<[](uint8_t mode) { CCf_SetDecompressMode(mode); }>("SetPakDecompressMode(mode)"),
    function<addWorkPath>("AddWorkPath(folder)").about("Files are looked for here before all other folders."),
    function<[](const char* folder) { files().removeSearchPath(folder); }>("RemoveWorkPath(folder)"),
    // The client itself is updated by the machine's own means.
    function<[](PyObject*, const char*) {}>("CombineEnginePatch(unused, file)"),
    function<[] {}>("DeleteEnginePatch"),
};

std::span<const ScriptMethod> archiveFunctions() {
    return archiveMethods;
}

}  // namespace engine
