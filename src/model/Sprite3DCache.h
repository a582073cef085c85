#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "model/Sprite3DData.h"

namespace engine {

/// The model files that have been loaded, so that each is read once. Main thread only.
class Sprite3DCache {
public:
    static Sprite3DCache* getInstance();

    /// Null when the file isn't here.
    Sprite3DData* getSpriteData(const std::string& path) const;
    /// Loads a file that isn't here yet; null when that fails.
    Sprite3DData* addFileToCache(const std::string& path);
    /// The callback hears whether the file is here now: at once when it was already, never after a restart.
    void addFileToCacheAsync(const std::string& path, std::function<void(bool)> callback);
    /// Models keep what they use.
    void removeAllSprite3DData() { _files.clear(); }

private:
    Sprite3DCache();

    std::unordered_map<std::string, RefPtr<Sprite3DData>> _files;  // By full path.
    std::unordered_set<std::string> _loading;
};

}  // namespace engine
