#include "armature/Armature.h"

#include <cmath>
#include <ranges>
#include <unordered_set>

#include "armature/data/ArmatureDataManager.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "math/AffineTransform.h"
#include "math/angles.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"

namespace engine::armature {

// Bones and geometry. Drawing and effects: ArmatureDrawing.cpp.

Armature::Armature() = default;

Armature::~Armature() {
    if (_animation) _animation->detach();
    for (Bone* bone : _bones) bone->setArmature(nullptr);
}

Armature* Armature::create(const std::string& name, Bone* parentBone) {
    if (parentBone && !mayNest(name, *parentBone)) return nullptr;
    return autoreleased(new Armature, [&](Armature& armature) {
        armature.setParentBone(parentBone);
        return armature.init(name);
    });
}

bool Armature::mayNest(const std::string& name, const Bone& bone) {
    // A few lines of a file can describe more nested figures than any memory holds.
    constexpr int deepest = 32, most = 4096;
    int depth = 0;
    for (Armature* outer = bone.getArmature(); outer;) {
        Armature* next = outer->getParentBone() ? outer->getParentBone()->getArmature() : nullptr;
        if (outer->_name == name || ++depth > deepest || (!next && ++outer->_nestedCount > most)) {
            logError("ERROR: armature %s shows itself, or is nested too often", name.c_str());
            return false;
        }
        outer = next;
    }
    return true;
}

bool Armature::init(const std::string& name) {
    setAnimation(RefPtr<ArmatureAnimation>::adopt(new ArmatureAnimation(this)));
    // All at once: one by one, each would be searched in these lists.
    _boneDic.clear();
    _topBones.clear();
    for (Bone* bone : std::exchange(_bones, {})) bone->setArmature(nullptr);
    removeAllChildren();
    _nestedCount = 0;
    _blendFunc = BlendFunc::ALPHA_PREMULTIPLIED;
    setName(name.empty() ? "new_armature" : name);
    if (name.empty()) registerEmptyData();

    const ArmatureDataManager& manager = *ArmatureDataManager::getInstance();
    _armatureData = manager.getArmatureData(_name);
    _animation->setAnimationData(manager.getAnimationData(_name));
    if (_armatureData) {
        for (const std::string& boneName : _armatureData->boneNames) createBone(boneName);
    } else {
        logError("ERROR: no armature has the name %s: is its file loaded?", _name.c_str());
    }
    showFirstPose();
    update(0);
    updateBoundingBox();

    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(ProgramKey::POSITION_TEXTURE_COLOR));
    setCascadeOpacityEnabled(true);
    setCascadeColorEnabled(true);
    return true;
}

void Armature::registerEmptyData() {
    const auto bones = RefPtr<ArmatureData>::adopt(new ArmatureData);
    const auto movements = RefPtr<AnimationData>::adopt(new AnimationData);
    bones->name = movements->name = _name;
    ArmatureDataManager::getInstance()->addArmatureData(_name, bones);
    ArmatureDataManager::getInstance()->addAnimationData(_name, movements);
}

void Armature::showFirstPose() {
    const AnimationData* data = _animation->getAnimationData();
    if (!data || data->movementNames.empty()) return;
    const MovementData* movement = data->getMovement(data->movementNames.front());
    for (Bone* bone : _bones) {
        const MovementBoneData* keyFrames = movement->getBoneMovement(bone->getName());
        if (!keyFrames || keyFrames->frames.empty()) continue;
        bone->getTweenData()->copyFrom(*keyFrames->getFrame(0));
        bone->changeDisplayWithIndex(keyFrames->getFrame(0)->displayIndex, false);
    }
}

void Armature::setAnimation(ArmatureAnimation* animation) {
    if (!animation || animation == _animation) return;
    if (_animation) _animation->detach();
    _animation = animation;
}

// --- Bones ---

Bone* Armature::createBone(const std::string& name) {
    std::vector<BoneData*> missing;  // From the bone upwards.
    std::unordered_set<const BoneData*> seen;
    BoneData* data = _armatureData ? _armatureData->getBone(name) : nullptr;
    while (data && !getBone(data->name)) {
        if (!seen.insert(data).second) {
            logError("ERROR: bone %s of armature %s is its own ancestor", data->name.c_str(), _name.c_str());
            break;
        }
        missing.push_back(data);
        data = data->parentName.empty() ? nullptr : _armatureData->getBone(data->parentName);
    }
    for (BoneData* each : missing | std::views::reverse) {
        Bone* bone = Bone::create(each->name);
        addBone(bone, each->parentName);
        bone->setBoneData(each);
    }
    return getBone(name);
}

void Armature::hang(Bone* bone, const std::string& parentName) {
    Bone* parent = parentName.empty() ? nullptr : getBone(parentName);
    if (!parent || !parent->addChildBone(bone)) _topBones.pushBack(bone);
}

void Armature::addBone(Bone* bone, const std::string& parentName) {
    if (bone->getArmature()) return logError("ERROR: bone %s is in an armature already", bone->getName().c_str());
    if (!canAddChild(bone)) return;
    bone->leaveParentBone();
    hang(bone, parentName);
    _bones.pushBack(bone);
    _boneDic.insert(bone->getName(), bone);
    bone->setArmature(this);
    addChild(bone);
}

void Armature::removeBone(Bone* bone, bool recursion) {
    if (bone->getArmature() != this) return;
    bone->removeFromParent(recursion);
    removeChild(bone, true);
}

void Armature::forgetBone(Bone* bone) {
    _animation->forgetBone(bone);
    bone->setArmature(nullptr);
    bone->leaveParentBone();
    _topBones.eraseObject(bone);
    _bones.eraseObject(bone);
    // Not by name: it may have got another since it joined.
    const auto entry = std::ranges::find_if(_boneDic, [&](const auto& each) { return each.second.get() == bone; });
    if (entry != _boneDic.end()) _boneDic.erase(entry);
    markBoundingBoxDirty();
}

void Armature::changeBoneParent(Bone* bone, const std::string& parentName) {
    if (bone->getArmature() != this) return;
    bone->leaveParentBone();
    if (parentName.empty()) return;
    _topBones.eraseObject(bone);
    hang(bone, parentName);
}

void Armature::removeChild(Node* child, bool cleanup) {
    // It is the parent of what some displays show.
    if (child && !_children.contains(child)) {
        for (const Bone* bone : _bones) bone->getDisplayManager()->removeNode(child);
    }
    Node::removeChild(child, cleanup);
}

Bone* Armature::getBoneAtPoint(float x, float y) const {
    for (ssize_t i = _children.size() - 1; i >= 0; --i) {
        Bone* bone = Bone::from(_children.at(i));
        if (bone && bone->isVisible() && bone->getDisplayManager()->containPoint({x, y})) return bone;
    }
    return nullptr;
}

// --- Life ---

void Armature::update(float dt) {
    // What a listener takes away meanwhile is deleted only at the end of the frame.
    _animation->update(dt);
    for (ssize_t i = 0; i < _topBones.size(); ++i) _topBones.at(i)->update(dt);
    _armatureTransformDirty = false;
}

void Armature::onEnter() {
    Node::onEnter();
    scheduleUpdate();
}

void Armature::onExit() {
    Node::onExit();
    unscheduleUpdate();
}

void Armature::onExitAndCleanup() {
    _animation->stop();
    Node::onExitAndCleanup();
}

void Armature::destroy() {
    _animation->stop();
    Node::destroy();
}

// --- Geometry ---

const Mat4& Armature::getNodeToParentTransform() const {
    if (!_transformDirty) return _transform;
    _armatureTransformDirty = true;
    Vec2 origin = _position;
    if (_ignoreAnchorPointForPosition) {
        origin.x += std::fabs(_scaleX) * _realAnchorPointInPoints.x;
        origin.y += std::fabs(_scaleY) * _realAnchorPointInPoints.y;
    }
    // The Z position is left out: the displays carry it in their vertices.
    const float turnX = -_rotationZ_X * radiansPerDegree, turnY = -_rotationZ_Y * radiansPerDegree;
    _transform.setColumn(0, std::cos(turnY) * _scaleX, std::sin(turnY) * _scaleX, 0, 0);
    _transform.setColumn(1, -std::sin(turnX) * _scaleY, std::cos(turnX) * _scaleY, 0, 0);
    _transform.setColumn(2, 0, 0, _scaleZ, 0);
    _transform.setColumn(3, origin.x, origin.y, 0, 1);
    Mat4 turn;
    if (_rotationY != 0) {
        Mat4::createRotationY(_rotationY * radiansPerDegree, &turn);
        _transform = _transform * turn;
    }
    if (_rotationX != 0) {
        Mat4::createRotationX(_rotationX * radiansPerDegree, &turn);
        _transform = _transform * turn;
    }
    if (_skewX != 0 || _skewY != 0) {
        Mat4 skew;
        skew.m[1] = std::tan(_skewY * radiansPerDegree);
        skew.m[4] = std::tan(_skewX * radiansPerDegree);
        _transform = _transform * skew;
    }
    if (_useAdditionalTransform) _transform = _transform * *_additionalTransform;
    _transformDirty = false;
    return _transform;
}

void Armature::refreshBoundingBox() const {
    if (_boundingBoxDirty) const_cast<Armature*>(this)->updateBoundingBox();
}

const Size& Armature::getContentSize() const {
    refreshBoundingBox();
    return _contentSize;
}

Rect Armature::getBoundingBox() const {
    refreshBoundingBox();
    return RectApplyTransform(_boundingBox, getNodeToParentTransform());
}

void Armature::updateBoundingBox() {
    _boundingBoxDirty = false;
    std::optional<Rect> all;
    for (const Bone* bone : _bones) {
        const Rect box = bone->isVisible() ? bone->getDisplayManager()->getBoundingBox() : Rect();
        if (!box.size.equals(Size::ZERO)) all = all ? all->unionWithRect(box) : box;
    }
    _boundingBox = all.value_or(Rect());
    updateOffsetPoint();
}

void Armature::updateOffsetPoint() {
    const Size& size = _boundingBox.size;
    Node::setContentSize(size);
    _anchorPointInPoints = {};
    const Vec2 offset = getOffsetPoints();
    if (size.width == 0 || size.height == 0) return;
    _anchorPoint = {offset.x / size.width, offset.y / size.height};
    if (offset.equals(_realAnchorPointInPoints)) return;
    _realAnchorPointInPoints = offset;
    markTransformDirty();
}

}  // namespace engine::armature
