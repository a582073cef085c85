#pragma once

#include "armature/data/MovementBoneData.h"
#include "base/Map.h"

namespace engine::armature {

/// A named clip, such as a walk. Durations are in frames.
class MovementData : public Ref {
public:
    void addBoneMovement(MovementBoneData* bone) { boneMovements.insert(bone->name, bone); }
    MovementBoneData* getBoneMovement(const std::string& boneName) const { return boneMovements.at(boneName); }

    std::string name;
    /// As it was edited.
    int duration = 0;
    float scale = 1;
    /// Of the blend from the movement before.
    int durationTo = 0;
    /// As it is played.
    int durationTween = 0;
    bool loop = true;
    int easing = 0;
    Map<std::string, MovementBoneData*> boneMovements;
};

}  // namespace engine::armature
