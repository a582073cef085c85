#include "armature/Bone.h"

#include "armature/Armature.h"
#include "armature/data/TransformHelp.h"
#include "armature/displays/DisplayBuilder.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "math/angles.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::armature {

Bone::Bone() = default;

Bone::~Bone() {
    releaseChildBones();
    _displays.initDisplayList(nullptr);
}

Bone* Bone::create(const std::string& name) {
    return autoreleased(new Bone, [&](Bone& bone) { return bone.init(name); });
}

bool Bone::init(const std::string& name) {
    setName(name);
    _tween.stop();
    if (_armature) _armature->getAnimation()->forgetBone(this);
    _tweenData.copyFrom(FrameData());
    _tweenData.displayIndex = -1;
    _boneData = RefPtr<BoneData>::adopt(new BoneData);
    _displays.initDisplayList(nullptr);
    _displays.setForceChangeDisplay(false);
    _boneTransformDirty = true;
    return true;
}

void Bone::setBoneData(BoneData* data) {
    _boneData = data;
    setName(data->name);
    _setLocalZOrder(data->zOrder);
    _displays.initDisplayList(data);
}

void Bone::setArmature(Armature* armature) {
    const Armature* former = std::exchange(_armature, armature);
    const ArmatureData* data = armature ? armature->getArmatureData() : nullptr;
    if (data) _posesAreOffsets = data->dataVersion >= versionWithFrameIndexes;
    _boneTransformDirty = true;
    _displays.followArmature(former);
}

void Bone::setChildArmature(Armature* armature) {
    _childArmature = armature;
}

// --- The tree of bones ---

bool Bone::addChildBone(Bone* child) {
    if (child->_parentBone == this) return true;
    constexpr int deepest = 256;  // Updates go down the tree by recursion.
    int depth = 0;
    for (const Bone* above = this; above; above = above->_parentBone) {
        if (above != child && ++depth < deepest) continue;
        logError("ERROR: bone %s can't hang below bone %s", child->getName().c_str(), _name.c_str());
        return false;
    }
    _children.pushBack(child);
    child->leaveParentBone();
    child->_parentBone = this;
    return true;
}

void Bone::leaveParentBone() {
    if (Bone* parent = std::exchange(_parentBone, nullptr)) parent->_children.eraseObject(this);
}

void Bone::releaseChildBones() {
    for (Node* child : Vector<Node*>(_children)) {
        if (Bone* bone = from(child); bone && bone->_parentBone == this) bone->leaveParentBone();
    }
}

void Bone::removeChildBone(Bone* child, bool recursion) {
    if (!child || child->_parentBone != this) return;
    if (recursion) {
        for (Node* below : Vector<Node*>(child->_children)) child->removeChildBone(from(below), true);
    }
    child->_displays.setCurrentDecorativeDisplay(nullptr);
    child->leaveParentBone();
}

void Bone::removeFromParent(bool recursion) {
    if (_parentBone) _parentBone->removeChildBone(this, recursion);
}

void Bone::setParent(Node* parent) {
    // However it is taken from its armature, it is no bone of it any more.
    if (_armature && parent != _armature) _armature->forgetBone(this);
    Node::setParent(parent);
    // Its new parent may lie below one of the bones that it has left behind.
    if (parent && parent != _armature) releaseChildBones();
}

void Bone::removeChild(Node* child, bool cleanup) {
    Bone* bone = child ? from(child) : nullptr;
    if (bone && bone->_parentBone == this) return removeChildBone(bone, false);
    if (child) _displays.removeNode(child);
    Node::removeChild(child, cleanup);
}

void Bone::removeAllChildrenWithCleanup(bool cleanup) {
    releaseChildBones();
    Node::removeAllChildrenWithCleanup(cleanup);
}

void Bone::setVisibleRecursively(bool visible) {
    setVisible(visible);
    for (Node* child : _children) {
        child->setVisible(visible);
        if (Bone* bone = from(child)) bone->setVisibleRecursively(visible);
    }
}

bool Bone::isPointInBoneRecursively(float x, float y) const {
    return _displays.containPoint({x, y}) || std::ranges::any_of(_children, [&](const Node* child) {
               const Bone* bone = from(child);
               return bone && bone->isPointInBoneRecursively(x, y);
           });
}

// --- Displays ---

extension::ShaderSprite* Bone::getShaderDisplay() const {
    const DisplayType type = getDisplayRenderNodeType();
    if (type != DISPLAY_SPRITE && type != DISPLAY_SHADER_SPRITE) return nullptr;
    return static_cast<extension::ShaderSprite*>(getDisplayRenderNode());
}

ColliderDetector* Bone::getColliderDetector() const {
    const DecorativeDisplay* entry = _displays.getCurrentDecorativeDisplay();
    return entry ? entry->getColliderDetector() : nullptr;
}

void Bone::setBlendFunc(const BlendFunc& blend) {
    if (_blendFunc == blend) return;
    _blendFunc = blend;
    _blendDirty = true;
}

void Bone::updateColor() {
    const auto scaled = [](uint8_t value, int64_t by) { return static_cast<uint8_t>(value * by / 255); };
    _tint = {scaled(_displayedColor.r, _tweenData.red), scaled(_displayedColor.g, _tweenData.green),
             scaled(_displayedColor.b, _tweenData.blue)};
    _tintOpacity = scaled(_displayedOpacity, _tweenData.alpha);
    Node* display = getDisplayRenderNode();
    if (!display) return;
    display->updateDisplayedColor(_tint);
    display->updateDisplayedOpacity(_tintOpacity);
}

// --- Pose ---

void Bone::updateZOrder() {
    setLocalZOrder(static_cast<int>(int64_t{_tweenData.zOrder} + (_posesAreOffsets ? _boneData->zOrder : 0)));
}

void Bone::update(float dt) {
    const Bone* outer = _armature ? _armature->getParentBone() : nullptr;
    if ((_parentBone && _parentBone->_boneTransformDirty) || (outer && outer->_boneTransformDirty))
        _boneTransformDirty = true;
    if (_boneTransformDirty) updateWorldInfo();
    DisplayBuilder::updateDisplay(*this, dt,
                                  _boneTransformDirty || (_armature && _armature->getArmatureTransformDirty()));
    // By index: the listeners of a nested armature may take bones away.
    for (ssize_t i = 0; i < _children.size(); ++i) {
        const Bone* bone = from(_children.at(i));
        if (!bone || bone->_armature == _armature) _children.at(i)->update(dt);
    }
    _boneTransformDirty = false;
}

void Bone::updateWorldInfo() {
    BaseData& world = _worldInfo;
    world.copyFrom(_tweenData);
    if (_posesAreOffsets) {
        TransformHelp::nodeConcat(world, *_boneData);
        world.scaleX -= 1;
        world.scaleY -= 1;
    }
    world.scaleX *= _scaleX;
    world.scaleY *= _scaleY;
    world.skewX += _skewX + _rotationZ_X * radiansPerDegree;
    world.skewY += _skewY - _rotationZ_Y * radiansPerDegree;
    if (_parentBone) applyParentTransform(*_parentBone);
    _position = {world.x, world.y};
    TransformHelp::nodeToMatrix(world, _worldTransform);
}

void Bone::applyParentTransform(const Bone& parent) {
    const float* m = parent._worldTransform.m;
    const float x = _worldInfo.x, y = _worldInfo.y;
    _worldInfo.x = x * m[0] + y * m[4] + parent._worldInfo.x;
    _worldInfo.y = x * m[1] + y * m[5] + parent._worldInfo.y;
    _worldInfo.scaleX *= parent._worldInfo.scaleX;
    _worldInfo.scaleY *= parent._worldInfo.scaleY;
    _worldInfo.skewX += parent._worldInfo.skewX;
    _worldInfo.skewY += parent._worldInfo.skewY;
}

Mat4 Bone::getNodeToWorldTransform() const {
    return _armature ? _armature->getNodeToWorldTransform() * _worldTransform : _worldTransform;
}

}  // namespace engine::armature
