#pragma once

#include <string>

#include "armature/data/BaseData.h"

namespace engine::armature {

/// A file may hold other numbers; those are kept, on a SpriteDisplayData.
enum DisplayType : int {
    DISPLAY_SPRITE,
    DISPLAY_ARMATURE,
    DISPLAY_PARTICLE,
    DISPLAY_PLAIN_SPRITE,
    DISPLAY_SHADER_SPRITE,
    DISPLAY_NONE,
};

/// What a bone can show.
class DisplayData : public Ref {
public:
    explicit DisplayData(DisplayType type = DISPLAY_NONE) : displayType(type) {}

    virtual void copyFrom(const DisplayData& other) {
        displayType = other.displayType;
        displayName = other.displayName;
    }
    static std::string stripExtension(const std::string& name) { return name.substr(0, name.rfind('.')); }

    DisplayType displayType;
    /// A sprite frame, an armature or a particle file.
    std::string displayName;
};

class SpriteDisplayData : public DisplayData {
public:
    SpriteDisplayData() : DisplayData(DISPLAY_SPRITE) {}

    void copyFrom(const DisplayData& other) override {
        DisplayData::copyFrom(other);
        if (const auto* sprite = dynamic_cast<const SpriteDisplayData*>(&other)) {
            skinTransform.copyFrom(sprite->skinTransform);
        }
    }

    /// Where the sprite lies on its bone.
    BaseData skinTransform;
};

class ArmatureDisplayData : public DisplayData {
public:
    ArmatureDisplayData() : DisplayData(DISPLAY_ARMATURE) {}
};

class ParticleDisplayData : public DisplayData {
public:
    ParticleDisplayData() : DisplayData(DISPLAY_PARTICLE) {}
};

}  // namespace engine::armature
