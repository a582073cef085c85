#pragma once

#include <optional>

#include "armature/Bone.h"
#include "armature/playing/ArmatureAnimation.h"

namespace engine::armature {

/// An animator's figure in the scene: a tree of bones, and the player that moves them. It holds its data, so its file
/// may be unloaded. Size and anchor point follow from what the bones show; its position places the bones' origin.
class Armature final : public Node {
public:
    /// A name without data gives one without bones. Null when it would be a part of itself, shown by that bone.
    static Armature* create(const std::string& name = "", Bone* parentBone = nullptr);
    bool init() override { return init(""); }
    bool init(const std::string& name);

    ArmatureAnimation* getAnimation() const { return _animation; }
    void setAnimation(ArmatureAnimation* animation);
    ArmatureData* getArmatureData() const { return _armatureData; }
    void setArmatureData(ArmatureData* data) { _armatureData = data; }
    /// The bone of another armature that shows this one.
    Bone* getParentBone() const { return _parent ? Bone::from(_parent) : nullptr; }
    void setParentBone(Bone* bone) { setParent(bone); }
    void setVersion(float version) { _version = version; }
    float getVersion() const { return _version; }
    void setBatchNode(Node* node) { _batchNode = node; }
    Node* getBatchNode() const { return _batchNode; }
    /// From the next movement on.
    void setFrameStepMode(bool on) { _frameStepMode = on; }
    bool isFrameStepMode() const { return _frameStepMode; }

    // --- Bones. A parent that doesn't exist makes a top bone ---
    /// From the data, with the bones above it that are missing.
    Bone* createBone(const std::string& name);
    void addBone(Bone* bone, const std::string& parentName);
    void removeBone(Bone* bone, bool recursion);
    void changeBoneParent(Bone* bone, const std::string& parentName);
    /// For a bone that stops being a child.
    void forgetBone(Bone* bone);
    Bone* getBone(const std::string& name) const { return _boneDic.at(name); }
    const Map<std::string, Bone*>& getBoneDic() const { return _boneDic; }
    /// In the order in which they joined.
    const Vector<Bone*>& getBones() const { return _bones; }
    /// The frontmost, at a point of the world.
    Bone* getBoneAtPoint(float x, float y) const;

    // --- Geometry ---
    const Mat4& getNodeToParentTransform() const override;
    bool getArmatureTransformDirty() const { return _armatureTransformDirty; }
    void setAnchorPoint(const Vec2&) override {}
    void setContentSize(const Size&) override {}
    const Size& getContentSize() const override;
    /// Where the bones' origin lies in the bounding box. The Node's stays zero: that is the point it turns about.
    const Vec2& getAnchorPointInPoints() const { return _realAnchorPointInPoints; }
    Vec2 getOffsetPoints() const { return Vec2() - _boundingBox.origin; }
    /// As of the last change of a display or the last pause. Drawing doesn't rely on it.
    Rect getBoundingBox() const override;
    void markBoundingBoxDirty() { _boundingBoxDirty = true; }
    void updateBoundingBox();

    void removeChild(Node* child, bool cleanup = true) override;
    void update(float dt) override;
    void onEnter() override;
    void onExit() override;
    void onExitAndCleanup() override;
    void destroy() override;

    // --- Drawing ---
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;
    void drawContour() const;
    void setBlendFunc(const BlendFunc& blend) { _blendFunc = blend; }
    const BlendFunc& getBlendFunc() const { return _blendFunc; }
    void setPositionZ(float z) override;
    void setGlobalZOrder(float z) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void setCameraDepthKey(uint32_t key, bool recursive) override;

    // --- Effects, as a ShaderSprite's ---
    void setLight(int level);
    void setHSL(bool on, int hue, int saturation, int brightness);
    void setCustomEffect(bool on, GLProgramState* state, bool enableBatchDraw);
    /// Once a light has been set, new displays get that and nothing else.
    void applyEffectsToDisplay(extension::ShaderSprite& display) const;

private:
    struct HSL {
        int hue;  // It may count many turns.
        int16_t saturation, brightness;
        bool operator==(const HSL&) const = default;
    };

    Armature();
    ~Armature() override;

    static bool mayNest(const std::string& name, const Bone& bone);
    void registerEmptyData();
    void showFirstPose();
    void hang(Bone* bone, const std::string& parentName);
    void updateOffsetPoint();
    void refreshBoundingBox() const;
    void updateInsideBounds(Renderer* renderer, uint32_t flags);
    void drawBone(const Bone& bone, Renderer* renderer, const Mat4& transform, uint32_t flags);
    void drawSprite(const Bone& bone, Renderer* renderer, const Mat4& transform, uint32_t flags);
    void visitPart(Node& node, Renderer* renderer, const Mat4& transform, uint32_t flags);
    /// The bones' displays, and the children that are no bones.
    void forEachPart(const std::function<void(Node&)>& step) const;
    void forEachShaderDisplay(const std::function<void(extension::ShaderSprite&)>& step) const;

    RefPtr<ArmatureData> _armatureData;
    RefPtr<ArmatureAnimation> _animation;
    Map<std::string, Bone*> _boneDic;
    Vector<Bone*> _bones;
    Vector<Bone*> _topBones;
    Node* _batchNode = nullptr;  // Only kept for the caller.
    int _nestedCount = 0;        // Of the outermost: how many armatures its data has made.
    float _version = 0;
    bool _frameStepMode = false;

    mutable bool _armatureTransformDirty = true;
    bool _boundingBoxDirty = false;
    bool _insideBounds = true;
    Rect _boundingBox;
    Vec2 _realAnchorPointInPoints;

    BlendFunc _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    std::optional<uint8_t> _lightLevel;
    std::optional<HSL> _hsl;
    RefPtr<GLProgramState> _customEffectState;
    bool _customEffectBatchDraw = false;
};

}  // namespace engine::armature
