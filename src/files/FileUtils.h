#pragma once

#include <cstdint>
#include <mutex>
#include <shared_mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Data.h"
#include "base/Value.h"
#include "files/FolderIndex.h"

namespace engine {

/// Turns a resource name into a file and a file into bytes, wherever the game keeps it: loose, enciphered or packed.
///
/// A name is looked for in every search path in turn and, inside each, in every resolution order (a subfolder such as
/// "hd/"). Names may be in any case and with either slash. Any thread may find and read files.
class FileUtils {
public:
    /// First called on the main thread, before any worker starts.
    static FileUtils* getInstance();
    static void destroyInstance();
    /// Puts another finder in place; the engine deletes it.
    static void setDelegate(FileUtils* delegate);

    virtual ~FileUtils() = default;

    // Whole files. A name that leads nowhere gives an empty result and no message.
    Data getDataFromFile(const std::string& name, bool alreadyFullPath = false);
    /// The text up to the first zero byte.
    std::string getStringFromFile(const std::string& name, bool alreadyFullPath = false);
    /// With `asText` a zero byte follows the content and is counted in the size.
    virtual Data getData(const std::string& name, bool asText, bool alreadyFullPath);
    /// The caller frees the result.
    unsigned char* getFileData(const std::string& name, const char* mode, int64_t* size);
    unsigned char* getFileDataFromZip(const std::string& zipPath, const std::string& entryName, int64_t* size);

    // Property lists. Booleans come as INTEGER, reals as DOUBLE.
    ValueMap getValueMapFromFile(const std::string& name);
    ValueMap getValueMapFromFullPath(const std::string& path);
    ValueMap getValueMapFromData(const char* bytes, int size);
    ValueVector getValueVectorFromFile(const std::string& name);
    bool writeValueMapToFile(const ValueMap& map, const std::string& path);

    /// The file's absolute path, or the name unchanged when no search path holds it: it may still be an enciphered or
    /// packed resource.
    virtual std::string fullPathForFilename(const std::string& name);
    /// As fullPathForFilename, but empty when not found.
    std::string searchFullPathForFilename(const std::string& name);
    /// The name beside another file; whether it exists isn't looked at.
    std::string fullPathFromRelativeFile(const std::string& name, const std::string& relativeFile);
    /// The path as the disk spells it, when it exists in another case or with backslashes; else the path itself.
    std::string getSuitableFOpen(const std::string& path);
    /// Lower case, from the last point of the file's name on: ".gz".
    std::string getFileExtension(const std::string& path) const;
    bool isAbsolutePath(const std::string& path) const { return !path.empty() && path[0] == '/'; }

    bool isFileExist(const std::string& name);
    bool isEncryptFileExist(const std::string& name);
    bool isDirectoryExist(const std::string& path);
    /// Bytes; 0 for an unknown name, -1 for a missing absolute path.
    int64_t getFileSize(const std::string& path);

    /// Makes every missing level.
    bool createDirectory(const std::string& path);
    /// Removes the folder and all in it; the path must end in "/".
    bool removeDirectory(const std::string& path);
    bool removeFile(const std::string& path);
    bool renameFile(const std::string& folder, const std::string& oldName, const std::string& newName);
    bool renameFile(const std::string& oldPath, const std::string& newPath);

    // Relative search paths lie in the bundle. Names already resolved stay so until the cache is purged.
    void setSearchPaths(const std::vector<std::string>& paths);
    void addSearchPath(const std::string& path, bool front = false);
    void removeSearchPath(const std::string& path);
    std::vector<std::string> getSearchPaths() const;
    void setSearchResolutionsOrder(const std::vector<std::string>& orders);
    void addSearchResolutionsOrder(const std::string& order, bool front = false);
    std::vector<std::string> getSearchResolutionsOrder() const;
    void purgeCachedEntries();
    std::unordered_map<std::string, std::string> getFullPathCache() const;

    /// Other names to look for in place of the ones asked for.
    void setFilenameLookupDictionary(const ValueMap& dictionary);
    void loadFilenameLookupDictionaryFromFile(const std::string& name);
    std::string getNewFilename(const std::string& name) const;

    /// The folder that holds the game's resources, with "/" at the end; setting it starts the search paths anew.
    void setResourceRootPath(const std::string& path);
    std::string getResourceRootPath() const;
    void setDefaultResourceRootPath(const std::string& path);
    void setScriptPath(const std::string& path);
    std::string getScriptPath() const;
    /// Where the game may write; the player's documents folder unless set.
    void setWritablePath(const std::string& path);
    std::string getWritablePath() const;

protected:
    FileUtils();

private:
    /// The absolute path as the disk spells it; empty when nothing is there.
    std::string findOnDisk(const std::string& path);
    std::string getPathForFilename(const std::string& name, const std::string& order, const std::string& searchPath);
    Data readWhole(const std::string& name, const char* mode, bool alreadyFullPath);
    std::string cachedPath(const std::string& name) const;
    void cachePath(const std::string& name, const std::string& path);
    void forgetPaths();
    std::string inBundle(const std::string& path) const;

    // Guards all settings below it. Held shared during a search, so that no stale path enters the cache after a purge.
    mutable std::shared_mutex _settingsMutex;
    std::unordered_map<std::string, std::string> _filenameLookup;
    std::vector<std::string> _resolutionOrders;
    std::vector<std::string> _searchPaths;
    std::string _defaultResourceRoot;
    std::string _resourceRoot;
    std::string _writablePath;
    std::string _scriptPath;

    mutable std::mutex _cacheMutex;
    std::unordered_map<std::string, std::string> _fullPathCache;

    FolderIndex _folders;
};

inline std::string fullPathOf(const std::string& name) {
    return FileUtils::getInstance()->fullPathForFilename(name);
}

}  // namespace engine
