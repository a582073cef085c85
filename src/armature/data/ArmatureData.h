#pragma once

#include "armature/data/BoneData.h"
#include "base/Map.h"

namespace engine::armature {

// The versions of the data from which on a rule holds.
/// Key frames carry their frame numbers, and are offsets from the bone's rest pose.
inline constexpr float versionWithFrameIndexes = 0.3f;
/// Skews aren't wrapped into half a turn each way.
inline constexpr float versionWithFreeSkews = 1.0f;
inline constexpr float versionWithColorMember = 1.1f;
inline constexpr float firstDataVersion = 0.1f;

/// The bones of a figure.
class ArmatureData : public Ref {
public:
    void addBone(BoneData* bone) {
        if (!bones.at(bone->name)) boneNames.push_back(bone->name);
        bones.insert(bone->name, bone);
    }
    BoneData* getBone(const std::string& boneName) const { return bones.at(boneName); }

    std::string name;
    Map<std::string, BoneData*> bones;
    /// The keys of `bones` in the order of the file.
    std::vector<std::string> boneNames;
    float dataVersion = firstDataVersion;
};

}  // namespace engine::armature
