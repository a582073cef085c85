#pragma once

#include <functional>

#include "armature/data/AnimationData.h"
#include "armature/data/ArmatureData.h"
#include "armature/data/TextureData.h"

namespace engine::armature {

/// One file being read: what its reader needs to know, and what it has found. A reader touches nothing else, so it may
/// run on any thread.
struct LoadContext {
    /// The file's folder, with its "/".
    std::string basePath;
    float positionScale = 1;
    /// For animations whose armature is in another file. May be empty.
    std::function<const ArmatureData*(const std::string& name)> findArmature;

    float contentScale = 1;
    /// That of the armature read last.
    float dataVersion = firstDataVersion;

    std::vector<RefPtr<ArmatureData>> armatures;
    std::vector<RefPtr<AnimationData>> animations;
    std::vector<RefPtr<TextureData>> textures;
    /// As the file names them.
    std::vector<std::string> sheetPaths;
    bool isEmpty() const { return armatures.empty() && animations.empty() && textures.empty() && sheetPaths.empty(); }

    /// For the log, after the file's name: why it can't be read, where that is known.
    std::string problem;
};

}  // namespace engine::armature
