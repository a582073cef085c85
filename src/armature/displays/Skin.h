#pragma once

#include "armature/data/BaseData.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::armature {

class Bone;

/// A picture on a bone. It is nobody's child: its transform leads to the armature, which draws it.
class Skin final : public extension::ShaderSprite {
public:
    static Skin* create();
    static Skin* create(const std::string& file);
    static Skin* createWithSpriteFrameName(const std::string& name);
    using ShaderSprite::initWithFile;
    bool initWithFile(const std::string& file) override;
    bool initWithSpriteFrameName(const std::string& name) override;
    const std::string& getDisplayName() const { return _displayName; }

    /// Where it lies on its bone.
    void setSkinData(const BaseData& data);
    const BaseData& getSkinData() const { return _skinData; }
    void setBone(Bone* bone) { _bone = bone; }
    Bone* getBone() const { return _bone; }

    void updateArmatureTransform();
    void updateTransform() override { placeSkin(_skinToArmature); }
    const Mat4& getNodeToParentTransform() const override { return _skinToArmature; }
    Mat4 getNodeToWorldTransform() const override;
    /// With the anchor point as the origin.
    Mat4 getNodeToWorldTransformAR() const;

private:
    Bone* _bone = nullptr;  // Its display manager clears it.
    Mat4 _skinToBone;
    Mat4 _skinToArmature;
    BaseData _skinData;
    std::string _displayName;
};

}  // namespace engine::armature
