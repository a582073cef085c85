#pragma once

#include <typeinfo>

#include "armature/data/ArmatureData.h"
#include "armature/displays/DisplayManager.h"
#include "armature/playing/Tween.h"

namespace engine::extension {
class ShaderSprite;
}

namespace engine::armature {

class Armature;

/// A joint of a figure, with what it shows. Its parent node is the armature, which draws its display; a child bone is
/// in its parent bone's list of children as well.
class Bone final : public Node {
public:
    static Bone* create(const std::string& name = "");
    // Null for any other node.
    static Bone* from(Node* node) { return typeid(*node) == typeid(Bone) ? static_cast<Bone*>(node) : nullptr; }
    static const Bone* from(const Node* node) { return from(const_cast<Node*>(node)); }
    bool init() override { return init(""); }
    bool init(const std::string& name);

    void setBoneData(BoneData* data);
    BoneData* getBoneData() const { return _boneData; }
    void setArmature(Armature* armature);
    Armature* getArmature() const { return _armature; }
    void setChildArmature(Armature* armature);
    Armature* getChildArmature() const { return _childArmature; }
    /// Are key frames relative to the rest pose? In old data they are the whole pose.
    bool posesAreOffsets() const { return _posesAreOffsets; }

    // --- The tree of bones ---
    /// False, with a log line, when the child is above this bone or the tree would get too deep.
    bool addChildBone(Bone* child);
    /// The child shows nothing afterwards.
    void removeChildBone(Bone* child, bool recursion);
    void leaveParentBone();
    using Node::removeFromParent;
    void removeFromParent(bool recursion);
    Bone* getParentBone() const { return _parentBone; }
    void setParent(Node* parent) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void setVisibleRecursively(bool visible);
    bool isPointInBoneRecursively(float x, float y) const;

    // --- Displays ---
    DisplayManager* getDisplayManager() const { return &_displays; }
    Node* getDisplayRenderNode() const { return _displays.getDisplayRenderNode(); }
    DisplayType getDisplayRenderNodeType() const { return _displays.getDisplayRenderNodeType(); }
    /// The shown display, if it takes effects.
    extension::ShaderSprite* getShaderDisplay() const;
    ColliderDetector* getColliderDetector() const;
    void addDisplay(const DisplayData& data, int index) { _displays.addDisplay(data, index); }
    void addDisplay(Node* node, int index) { _displays.addDisplay(node, index); }
    void removeDisplay(int index) { _displays.removeDisplay(index); }
    void changeDisplayWithIndex(int index, bool force) { _displays.changeDisplayWithIndex(index, force); }
    void changeDisplayWithName(const std::string& name, bool force) { _displays.changeDisplayWithName(name, force); }
    void setBlendFunc(const BlendFunc& blend);
    const BlendFunc& getBlendFunc() const { return _blendFunc; }
    void setBlendDirty(bool dirty) { _blendDirty = dirty; }
    bool isBlendDirty() const { return _blendDirty; }
    void updateColor() override;
    // With the key frame's tint: this is what its displays take from it, whatever colour they are given.
    const Color3B& getDisplayedColor() const override { return _tint; }
    uint8_t getDisplayedOpacity() const override { return _tintOpacity; }
    bool isCascadeColorEnabled() const override { return true; }
    bool isCascadeOpacityEnabled() const override { return true; }

    // --- Pose ---
    void update(float dt) override;
    void updateZOrder();
    Tween* getTween() { return &_tween; }
    FrameData* getTweenData() { return &_tweenData; }
    const BaseData* getWorldInfo() const { return &_worldInfo; }
    /// A movement without key frames for it leaves it as it is, instead of hiding it.
    void setIgnoreMovementBoneData(bool ignore) { _ignoreMovementBoneData = ignore; }
    bool isIgnoreMovementBoneData() const { return _ignoreMovementBoneData; }
    void setTransformDirty(bool dirty) { _boneTransformDirty = dirty; }
    bool isTransformDirty() const { return _boneTransformDirty; }
    const Mat4& getNodeToArmatureTransform() const { return _worldTransform; }
    Mat4 getNodeToWorldTransform() const override;

private:
    Bone();
    ~Bone() override;

    void updateWorldInfo();
    void applyParentTransform(const Bone& parent);
    void releaseChildBones();

    Armature* _armature = nullptr;  // It clears this when the bone leaves, or when it goes itself.
    Bone* _parentBone = nullptr;    // The same.
    bool _boneTransformDirty = true;
    bool _posesAreOffsets = false;
    bool _ignoreMovementBoneData = false;
    bool _blendDirty = false;
    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    Color3B _tint{255, 255, 255};
    uint8_t _tintOpacity = 255;
    RefPtr<BoneData> _boneData;
    RefPtr<Armature> _childArmature;
    Mat4 _worldTransform;
    BaseData _worldInfo;
    FrameData _tweenData;
    Tween _tween{*this};
    mutable DisplayManager _displays{*this};
};

}  // namespace engine::armature
