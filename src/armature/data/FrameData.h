#pragma once

#include <string>
#include <vector>

#include "armature/data/BaseData.h"
#include "math/BlendFunc.h"

namespace engine::armature {

/// One key frame of one bone.
class FrameData : public BaseData {
public:
    /// Leaves `frameIndex` and the four names as they are.
    void copyFrom(const BaseData& other) override {
        BaseData::copyFrom(other);
        const auto* frame = dynamic_cast<const FrameData*>(&other);
        if (!frame) return;
        duration = frame->duration;
        easing = frame->easing;
        easingParams = frame->easingParams;
        isTweenFrame = frame->isTweenFrame;
        displayIndex = frame->displayIndex;
        blendFunc = frame->blendFunc;
    }

    int frameIndex = 0;
    /// Frames to the next key frame; only older data gives it.
    int duration = 1;
    /// Of the tween that starts here, as `easing::easeByType` numbers them.
    int easing = 0;
    std::vector<float> easingParams;
    /// False holds the pose until the next key frame.
    bool isTweenFrame = true;
    /// -1 shows nothing.
    int displayIndex = 0;
    BlendFunc blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    std::string eventName;
    std::string movementName;
    std::string soundName;
    std::string soundEffectName;
};

}  // namespace engine::armature
