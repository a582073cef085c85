#include "files/PakSet.h"

#include <fstream>
#include <mutex>
#include <vector>

#include "files/PakArchive.h"
#include "files/fileHash.h"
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
    std::ifstream list(listPath);
    if (!list) return 0;

    std::vector<std::shared_ptr<const PakArchive>> opened;
    for (std::string name; std::getline(list, name);) {
        auto archive = std::make_shared<PakArchive>();
        if (archive->open(CCf_GetFullPath(name.substr(0, name.find('\r'))))) opened.push_back(std::move(archive));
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
