#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "math/Vec2.h"

namespace engine::extension {

struct AdvanceSpriteFrameConfig {
    std::string id;  // The name of a sprite frame.
    Vec2 offset;     // y counts upwards here, and downwards in the file.
    int circleCount;
    bool isKeyFrame;
    bool isVisible;
    std::string description;
};

struct AdvanceSpriteAnimConfig {
    int framesPerSecond;
    bool flipX;
    bool flipY;
    std::vector<AdvanceSpriteFrameConfig> frames;
};

/// What an "Animations" file says: a sprite sheet, and animations of its frames by name.
struct AdvanceSpriteConfig {
    /// Null, and a log line, for a file that can't be read. Any thread.
    static std::shared_ptr<AdvanceSpriteConfig> parseConfigData(const std::string& fullPath);
    /// When the sheet that the file names isn't there, one with the file's own name is taken, or none.
    void resolvePlistPath(const std::string& configName);

    std::string plistPath;
    std::map<std::string, AdvanceSpriteAnimConfig> anims;
};

}  // namespace engine::extension
