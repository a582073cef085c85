#include "armature/files/records.h"

#include <climits>
#include <numbers>

namespace engine::armature {

RefPtr<DisplayData> makeDisplay(int type) {
    if (type == DISPLAY_ARMATURE) return makeData<ArmatureDisplayData>();
    if (type == DISPLAY_PARTICLE) return makeData<ParticleDisplayData>();
    const auto sprite = makeData<SpriteDisplayData>();
    sprite->displayType = static_cast<DisplayType>(type);
    return sprite;
}

BaseData& skinOf(DisplayData& display) {
    return static_cast<SpriteDisplayData&>(display).skinTransform;
}

int cutToInt(double number) {
    return static_cast<int>(std::clamp<double>(number, INT_MIN, INT_MAX));
}

static void unwind(float& angle, float next) {
    constexpr double pi = std::numbers::pi;
    const double change = next - angle;
    if (change < -pi) angle = static_cast<float>(angle - 2 * pi);
    if (change > pi) angle = static_cast<float>(angle + 2 * pi);
}

/// Old files wrap their angles, which would send a bone the long way round.
static void unwindSkews(MovementBoneData& bone) {
    for (ssize_t i = bone.frames.size() - 1; i > 0; --i) {
        unwind(bone.frames[i - 1]->skewX, bone.frames[i]->skewX);
        unwind(bone.frames[i - 1]->skewY, bone.frames[i]->skewY);
    }
}

/// The last key frame lasts too, so a copy of it marks the end.
static void numberAndCloseFrames(MovementBoneData& bone) {
    for (FrameData* frame : bone.frames) {
        frame->frameIndex = cutToInt(bone.duration);
        bone.duration += static_cast<float>(frame->duration);
    }
    if (bone.frames.empty()) return;
    const auto closing = makeData<FrameData>();
    closing->copyFrom(*bone.frames.back());
    closing->frameIndex = cutToInt(bone.duration);
    bone.addFrame(closing);
}

void finishFrames(MovementBoneData& bone, float dataVersion) {
    if (dataVersion < versionWithFreeSkews) unwindSkews(bone);
    if (dataVersion < versionWithFrameIndexes) numberAndCloseFrames(bone);
}

}  // namespace engine::armature
