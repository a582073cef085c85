#pragma once

#include "armature/files/LoadContext.h"

namespace engine::armature {

// What the readers of all formats do alike.

template <typename Data>
RefPtr<Data> makeData() {
    return RefPtr<Data>::adopt(new Data);
}

/// A type without a class of its own gives a sprite display that keeps the number.
RefPtr<DisplayData> makeDisplay(int type);
/// Of a display that was made for DISPLAY_SPRITE.
BaseData& skinOf(DisplayData& display);
/// Towards zero, and no further than an int goes.
int cutToInt(double number);
/// Brings the key frames of a bone, all read, from the rules of their version to those that the tween plays by.
void finishFrames(MovementBoneData& bone, float dataVersion);

}  // namespace engine::armature
