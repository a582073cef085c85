#pragma once

#include "armature/data/FrameData.h"
#include "base/Vector.h"

namespace engine::armature {

/// The key frames of one bone in one movement.
class MovementBoneData : public Ref {
public:
    void addFrame(FrameData* frame) { frames.pushBack(frame); }
    FrameData* getFrame(int index) const { return frames.at(index); }

    /// A fraction of the movement.
    float delay = 0;
    float scale = 1;
    /// Where the last key frame ends; 0 in data whose key frames carry their numbers.
    float duration = 0;
    std::string name;
    Vector<FrameData*> frames;
};

}  // namespace engine::armature
