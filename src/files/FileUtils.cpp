#include "files/FileUtils.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <mutex>

#include "base/log.h"
#include "files/ZipFile.h"
#include "files/fileHash.h"
#include "files/folderOf.h"
#include "files/lowerCase.h"
#include "files/resourceFiles.h"
#include "files/withSlashes.h"
#include "platform/Host.h"

namespace engine {

static std::atomic<FileUtils*> sharedInstance = nullptr;

static std::string withSlash(std::string path) {
    if (!path.empty() && path.back() != '/') path += '/';
    return path;
}

FileUtils* FileUtils::getInstance() {
    if (FileUtils* const existing = sharedInstance) return existing;
    // After a reset, a worker may be the first to ask.
    static std::mutex making;
    const std::lock_guard lock(making);
    if (!sharedInstance) sharedInstance = new FileUtils;
    return sharedInstance;
}

void FileUtils::destroyInstance() {
    setDelegate(nullptr);
}

void FileUtils::setDelegate(FileUtils* delegate) {
    delete sharedInstance.exchange(delegate);
}

FileUtils::FileUtils()
    : _resolutionOrders{""},
      _searchPaths{host::bundleFolder() + "/"},
      _defaultResourceRoot(_searchPaths[0]),
      _resourceRoot(_defaultResourceRoot) {}

// Finding

std::string FileUtils::fullPathForFilename(const std::string& name) {
    if (name.empty() || isAbsolutePath(name)) return name;
    if (std::string cached = cachedPath(name); !cached.empty()) return cached;

    const std::string wanted = withSlashes(getNewFilename(name));
    const std::shared_lock lock(_settingsMutex);
    for (const std::string& searchPath : _searchPaths) {
        for (const std::string& order : _resolutionOrders) {
            std::string path = getPathForFilename(wanted, order, searchPath);
            if (path.empty()) continue;
            cachePath(name, path);
            return path;
        }
    }
    return name;
}

std::string FileUtils::getPathForFilename(const std::string& name, const std::string& order,
                                          const std::string& searchPath) {
    const size_t fileStart = name.rfind('/') + 1;  // 0 when there is no folder
    return findOnDisk(searchPath + name.substr(0, fileStart) + order + name.substr(fileStart));
}

std::string FileUtils::findOnDisk(const std::string& path) {
    if (!isAbsolutePath(path)) return "";
    return access(path.c_str(), F_OK) == 0 ? path : _folders.find(path);
}

std::string FileUtils::getSuitableFOpen(const std::string& path) {
    std::string found = findOnDisk(path);
    return found.empty() ? path : found;
}

std::string FileUtils::searchFullPathForFilename(const std::string& name) {
    if (isAbsolutePath(name)) return name;
    std::string path = fullPathForFilename(name);
    return path == name ? "" : path;
}

std::string FileUtils::fullPathFromRelativeFile(const std::string& name, const std::string& relativeFile) {
    return folderOf(relativeFile) + getNewFilename(name);
}

std::string FileUtils::getFileExtension(const std::string& path) const {
    const size_t fileStart = path.rfind('/') + 1;
    const size_t point = path.rfind('.');
    return point == std::string::npos || point < fileStart ? "" : lowerCase(path.substr(point));
}

std::string FileUtils::cachedPath(const std::string& name) const {
    const std::lock_guard lock(_cacheMutex);
    const auto found = _fullPathCache.find(name);
    return found == _fullPathCache.end() ? "" : found->second;
}

std::unordered_map<std::string, std::string> FileUtils::getFullPathCache() const {
    const std::lock_guard lock(_cacheMutex);
    return _fullPathCache;
}

void FileUtils::cachePath(const std::string& name, const std::string& path) {
    const std::lock_guard lock(_cacheMutex);
    _fullPathCache[name] = path;
}

// Asking

bool FileUtils::isFileExist(const std::string& name) {
    if (isAbsolutePath(name)) return !findOnDisk(name).empty();
    if (!searchFullPathForFilename(name).empty()) return true;
    return CCf_IsEncryptFilesEnabled() ? isEncryptFileExist(name) : CCf_IsFileInPak(name);
}

bool FileUtils::isEncryptFileExist(const std::string& name) {
    const std::string hashedName = hashedFileName(name);
    const std::vector<std::string> searchPaths = getSearchPaths();
    return std::any_of(searchPaths.begin(), searchPaths.end(), [&](const std::string& searchPath) {
        return access((searchPath + hashedName).c_str(), R_OK) == 0;
    });
}

static bool isFolder(const std::string& path) {
    struct stat status;
    return stat(path.c_str(), &status) == 0 && S_ISDIR(status.st_mode);
}

bool FileUtils::isDirectoryExist(const std::string& path) {
    if (isAbsolutePath(path)) return isFolder(findOnDisk(path));
    if (const std::string cached = cachedPath(path); !cached.empty()) return isFolder(cached);

    const std::shared_lock lock(_settingsMutex);
    for (const std::string& searchPath : _searchPaths) {
        for (const std::string& order : _resolutionOrders) {
            const std::string folder = findOnDisk(searchPath + path + order);
            if (!isFolder(folder)) continue;
            cachePath(path, folder);
            return true;
        }
    }
    return false;
}

int64_t FileUtils::getFileSize(const std::string& path) {
    const std::string fullPath = searchFullPathForFilename(path);
    if (fullPath.empty()) return 0;
    struct stat status;
    return stat(getSuitableFOpen(fullPath).c_str(), &status) == 0 ? status.st_size : -1;
}

// Reading

Data FileUtils::getDataFromFile(const std::string& name, bool alreadyFullPath) {
    return getData(name, false, alreadyFullPath);
}

std::string FileUtils::getStringFromFile(const std::string& name, bool alreadyFullPath) {
    const Data data = getData(name, true, alreadyFullPath);
    return data.isNull() ? "" : reinterpret_cast<const char*>(data.getBytes());
}

Data FileUtils::getData(const std::string& name, bool asText, bool alreadyFullPath) {
    Data content = readWhole(name, "rb", alreadyFullPath);
    if (!asText || content.isNull()) return content;
    int64_t size;
    unsigned char* text = content.takeBuffer(&size);
    content.fastSet(text, size + 1);
    return content;
}

unsigned char* FileUtils::getFileData(const std::string& name, const char* mode, int64_t* size) {
    return readWhole(name, mode, false).takeBuffer(size);
}

Data FileUtils::readWhole(const std::string& name, const char* mode, bool alreadyFullPath) {
    const bool isFullPath = alreadyFullPath || isAbsolutePath(name);
    ICCFile* file = CCf_Open(isFullPath ? getSuitableFOpen(name) : fullPathForFilename(name), mode);
    if (!file) return {};
    Data content = file->TakeContent();
    CCf_Close(file);
    return content;
}

unsigned char* FileUtils::getFileDataFromZip(const std::string& zipPath, const std::string& entryName, int64_t* size) {
    return ZipFile(zipPath).getFileData(entryName, size);
}

// Changing the disk

bool FileUtils::createDirectory(const std::string& path) {
    if (isDirectoryExist(path)) return true;
    const std::string folder = withSlashes(path);
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    return std::filesystem::is_directory(folder, error);
}

bool FileUtils::removeDirectory(const std::string& path) {
    if (!path.empty() && path.back() != '/') {
        logDebugError("Fail to remove directory, path must terminate with '/': %s", path.c_str());
        return false;
    }
    // Without its slashes a linked folder is only unlinked, and its target stays.
    const std::string folder = path.substr(0, path.find_last_not_of('/') + 1);
    std::error_code error;
    return std::filesystem::is_directory(folder, error) && std::filesystem::remove_all(folder, error) > 0 && !error;
}

bool FileUtils::removeFile(const std::string& path) {
    return std::remove(path.c_str()) == 0;
}

bool FileUtils::renameFile(const std::string& folder, const std::string& oldName, const std::string& newName) {
    return renameFile(folder + oldName, folder + newName);
}

bool FileUtils::renameFile(const std::string& oldPath, const std::string& newPath) {
    const int result = std::rename(oldPath.c_str(), newPath.c_str());
    if (result == 0) return true;
    logDebugError("Fail to rename file %s to %s !Error code is %d", oldPath.c_str(), newPath.c_str(), result);
    return false;
}

// Settings

std::string FileUtils::inBundle(const std::string& path) const {
    return withSlash(isAbsolutePath(path) ? path : _defaultResourceRoot + path);
}

void FileUtils::setSearchPaths(const std::vector<std::string>& paths) {
    const std::unique_lock lock(_settingsMutex);
    _searchPaths.clear();
    for (const std::string& path : paths) _searchPaths.push_back(inBundle(path));
    if (std::find(_searchPaths.begin(), _searchPaths.end(), _defaultResourceRoot) == _searchPaths.end()) {
        _searchPaths.push_back(_defaultResourceRoot);
    }
    forgetPaths();
}

void FileUtils::addSearchPath(const std::string& path, bool front) {
    const std::unique_lock lock(_settingsMutex);
    _searchPaths.insert(front ? _searchPaths.begin() : _searchPaths.end(), inBundle(path));
}

void FileUtils::removeSearchPath(const std::string& path) {
    const std::unique_lock lock(_settingsMutex);
    const auto found = std::find(_searchPaths.begin(), _searchPaths.end(), inBundle(path));
    if (found == _searchPaths.end()) return;
    _searchPaths.erase(found);
    forgetPaths();
}

std::vector<std::string> FileUtils::getSearchPaths() const {
    const std::shared_lock lock(_settingsMutex);
    return _searchPaths;
}

void FileUtils::setSearchResolutionsOrder(const std::vector<std::string>& orders) {
    const std::unique_lock lock(_settingsMutex);
    _resolutionOrders.clear();
    for (const std::string& order : orders) _resolutionOrders.push_back(withSlash(order));
    if (std::find(orders.begin(), orders.end(), "") == orders.end()) _resolutionOrders.push_back("");
    forgetPaths();
}

void FileUtils::addSearchResolutionsOrder(const std::string& order, bool front) {
    const std::unique_lock lock(_settingsMutex);
    _resolutionOrders.insert(front ? _resolutionOrders.begin() : _resolutionOrders.end(), withSlash(order));
}

std::vector<std::string> FileUtils::getSearchResolutionsOrder() const {
    const std::shared_lock lock(_settingsMutex);
    return _resolutionOrders;
}

void FileUtils::purgeCachedEntries() {
    const std::unique_lock lock(_settingsMutex);
    forgetPaths();
}

void FileUtils::forgetPaths() {
    const std::lock_guard lock(_cacheMutex);
    _fullPathCache.clear();
}

std::string FileUtils::getNewFilename(const std::string& name) const {
    const std::shared_lock lock(_settingsMutex);
    const auto found = _filenameLookup.find(name);
    return found == _filenameLookup.end() ? name : found->second;
}

void FileUtils::setResourceRootPath(const std::string& path) {
    const std::unique_lock lock(_settingsMutex);
    _resourceRoot = path.empty() ? "/" : withSlash(path);
    _searchPaths.clear();
    if (_resourceRoot != _defaultResourceRoot) _searchPaths.push_back(_resourceRoot);
    _searchPaths.push_back(_defaultResourceRoot);
    _searchPaths.push_back(_defaultResourceRoot + "Contents/Resources/Resources/");
    forgetPaths();
}

std::string FileUtils::getResourceRootPath() const {
    const std::shared_lock lock(_settingsMutex);
    return _resourceRoot;
}

void FileUtils::setDefaultResourceRootPath(const std::string& path) {
    const std::unique_lock lock(_settingsMutex);
    _defaultResourceRoot = path;
}

void FileUtils::setScriptPath(const std::string& path) {
    const std::unique_lock lock(_settingsMutex);
    _scriptPath = withSlashes(path);
}

std::string FileUtils::getScriptPath() const {
    const std::shared_lock lock(_settingsMutex);
    return _scriptPath;
}

void FileUtils::setWritablePath(const std::string& path) {
    const std::unique_lock lock(_settingsMutex);
    _writablePath = path;
}

std::string FileUtils::getWritablePath() const {
    const std::shared_lock lock(_settingsMutex);
    return _writablePath.empty() ? host::documentsFolder() : _writablePath;
}

}  // namespace engine
