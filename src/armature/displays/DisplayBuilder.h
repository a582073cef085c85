#pragma once

#include "armature/displays/DecorativeDisplay.h"

namespace engine::armature {

class Skin;

/// Makes nodes from display data, and moves the shown one with its bone.
class DisplayBuilder {
public:
    /// The entry gets a copy of the data, and its node.
    static void addDisplay(Bone& bone, DecorativeDisplay& entry, const DisplayData& data);
    static void createDisplay(Bone& bone, DecorativeDisplay& entry);
    /// Pivot and contours, from the texture data of that name.
    static void initSpriteDisplay(Bone& bone, DecorativeDisplay& entry, const std::string& displayName, Skin& skin);
    /// `dirty`: the bone or its armature has moved.
    static void updateDisplay(Bone& bone, float dt, bool dirty);
};

}  // namespace engine::armature
