#include "animation/reading/setFiles.h"

#include <algorithm>
#include <deque>
#include <filesystem>

#include "animation/PartDescription.h"
#include "base/log.h"
#include "base/once.h"
#include "files/FileUtils.h"
#include "files/withoutByteOrderMark.h"
#include "scene/Director.h"

namespace engine::extension {

namespace {

struct CachedFile {
    std::string path;
    std::string text;
};

std::deque<CachedFile> cachedFiles;  // The newest first.
std::vector<std::string> openPaths;  // The outermost first.

}  // namespace

SetFile readSetFile(const std::string& path) {
    once([] { Director::addResetStep(ResetStep::CACHES, clearFileCache); });
    const uint32_t limit = animationLimits.fileCacheLimit;
    const auto cached = std::ranges::find(cachedFiles, path, &CachedFile::path);
    if (limit > 0 && cached != cachedFiles.end()) return {cached->text, false};

    if (!FileUtils::getInstance()->isFileExist(path)) {
        logError("CAnimSet: Can not find the file: %s", path.c_str());
        return {};
    }
    const std::string text(withoutByteOrderMark(FileUtils::getInstance()->getStringFromFile(path)));
    if (text.empty()) logError("CAnimSet: The file is empty: %s", path.c_str());
    if (limit == 0 || text.empty()) return {text};
    cachedFiles.push_front({path, text});
    if (cachedFiles.size() > limit) cachedFiles.resize(limit);
    return {text};
}

void clearFileCache() {
    cachedFiles.clear();
}

OpenSetFile::OpenSetFile(const std::string& path) {
    openPaths.push_back(std::filesystem::path(path).lexically_normal());
}

OpenSetFile::~OpenSetFile() {
    openPaths.pop_back();
}

bool OpenSetFile::isNestedInItself() const {
    return std::ranges::count(openPaths, openPaths.back()) > 1;
}

}  // namespace engine::extension
