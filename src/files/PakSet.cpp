#include "files/PakSet.h"

#include <mutex>
#include <vector>

#include "files/PakArchive.h"
#include "files/fileHash.h"
#include "files/plainFiles.h"
#include "files/resourceFiles.h"

namespace engine {

static std::mutex mutex;
static std::vector<std::shared_ptr<const PakArchive>> archives;

bool PakSet::findElement(const std::string& path, PakElementHandle& handle) {
    return !path.empty() && findElementById(hashFileName(path), handle);
}

bool PakSet::findElementById(uint32_t id, PakElementHandle& handle) {
    const std::lock_guard lock(mutex);
    for (const auto& archive : archives) {
        const PakIndexEntry* entry = archive->find(id);
        if (!entry) continue;
        handle = {archive, entry};
        return true;
    }
    return false;
}

Data PakSet::loadElement(const PakElementHandle& handle) {
    return handle.entry ? handle.archive->load(*handle.entry) : Data();
}

int loadPakList(const std::string& listPath, const std::string& folderName) {
    if (listPath.empty() || folderName.empty()) return 0;
    closeAllPaks();
    const auto names = readLines(listPath);
    if (!names) return 0;

    std::vector<std::shared_ptr<const PakArchive>> opened;
    for (const std::string& name : *names) {
        auto archive = std::make_shared<PakArchive>();
        if (archive->open(CCf_GetFullPath(name))) opened.push_back(std::move(archive));
    }
    const std::lock_guard lock(mutex);
    archives = std::move(opened);
    return 1;
}

void closeAllPaks() {
    const std::lock_guard lock(mutex);
    archives.clear();
}

}  // namespace engine
