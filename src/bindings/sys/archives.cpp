#include <memory>

#include "base/AsyncTaskPool.h"
#include "bindings/sys/sysFunctions.h"
#include "files/FileUtils.h"
#include "files/PakSet.h"
#include "files/flsArchive.h"
#include "files/packing.h"
#include "files/pakTools.h"
#include "files/resourceFiles.h"
#include "files/unpackZip.h"

// What update scripts do with archives, and where files are looked for.

namespace engine {

static FileUtils& files() {
    return *FileUtils::getInstance();
}

static bool unpack(const char* archive, const char* folder, bool overwrite) {
    std::string message;
    return unpackZip(archive, folder, overwrite, message);
}

static void unpackLater(const std::string& archive, const std::string& folder, bool overwrite, PyObject* whenDone,
                        PyObject*) {
    struct Outcome {
        bool success = false;
        std::string message;
    };
    const auto outcome = std::make_shared<Outcome>();
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [=] { outcome->success = unpackZip(archive, folder, overwrite, outcome->message); },
        [outcome, callback = ScriptCallback::keeping(whenDone)] {
            callback.call("(Bs)", outcome->success, outcome->message.c_str());
        });
}

static bool combinePak(const char* target, const char* source) {
    return PackCombin(files().fullPathForFilename(target), files().fullPathForFilename(source));
}

/// In front of all others, also when it is there already.
static void addWorkPath(const std::string& folder) {
    std::vector<std::string> paths = files().getSearchPaths();
    const auto present = std::find(paths.begin(), paths.end(), folder);
    if (present != paths.end()) paths.erase(present);
    paths.insert(paths.begin(), folder);
    files().setSearchPaths(paths);
}

static constexpr ScriptMethod functions[] = {
    function<[](const char* base, const char* update, const char* output) {
        return mergeFlsFiles(base, update, output);
    }>("MergeFlsFile"),
    function<[](const char* zip, const char* fls) { return zipToFlsFile(zip, fls); }>("Zip2Fls"),
    function<unpack>("UnZipFile"),
    function<unpackLater>("UnZipFileAsync"),
    function<combinePak>("CombinePak"),
    function<[](const char* list) { return loadPakList(files().fullPathForFilename(list), "paks"); }>(
        "LoadPackageFiles"),
    function<[](bool enabled) { CCf_EnableEncryptFiles(enabled); }>("EnableLoadEncryptFiles"),
    function<[](uint8_t mode) { CCf_SetDecompressMode(mode); }>("SetPakDecompressMode"),
    function<addWorkPath>("AddWorkPath"),
    function<[](const char* folder) { files().removeSearchPath(folder); }>("RemoveWorkPath"),
    // The client itself is updated by the machine's own means.
    function<[](PyObject*, const char*) {}>("CombineEnginePatch"),
    function<[] {}>("DeleteEnginePatch"),
};

std::span<const ScriptMethod> archiveFunctions() {
    return functions;
}

}  // namespace engine
