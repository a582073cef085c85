#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/RefPtr.h"

namespace engine {
class SpriteFrame;
}

namespace engine::armature {

/// Holds the frames of the armatures' sprite sheets, so that a purge of unused frames leaves them in the cache.
class SpriteSheetKeeper {
public:
    static SpriteSheetKeeper* getInstance();
    /// Takes every sheet that it holds out of the frame cache.
    static void purge();

    /// Without an image path the list names its picture.
    void addSpriteSheet(const std::string& plistPath, const std::string& imagePath);
    void removeSpriteSheet(const std::string& plistPath);
    void retainSheetFrames(const std::string& plistPath);
    void releaseSheetFrames(const std::string& plistPath);

private:
    std::map<std::string, std::vector<RefPtr<SpriteFrame>>> _sheets;
};

}  // namespace engine::armature
