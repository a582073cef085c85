#include "skeleton/SpineBone.h"

#include "skeleton/SpineAnimationExtend.h"

namespace engine::spine {

SpineBone::SpineBone(SpineAnimationExtend& owner, size_t boneIndex, bool cover)
    : _owner(&owner), _boneIndex(boneIndex), _cover(cover) {
    setName(getBoneName());
}

const Bone& SpineBone::bone() const {
    return _owner->getSkeleton().bones[_boneIndex];
}

std::string SpineBone::getBoneName() const {
    return _owner ? bone().data->name : "";
}

std::vector<std::string> SpineBone::getAttachedSlots() const {
    std::vector<std::string> names;
    if (!_owner) return names;
    for (const SlotData& slot : _owner->getSkeletonData().slots) {
        if (slot.bone == _boneIndex) names.push_back(slot.name);
    }
    return names;
}

const Mat4& SpineBone::getNodeToParentTransform() const {
    if (!_owner) return Node::getNodeToParentTransform();
    const BoneTransform& world = bone().world;
    _transform.setColumn(0, world.xAxis.x, world.xAxis.y, 0, 0);
    _transform.setColumn(1, world.yAxis.x, world.yAxis.y, 0, 0);
    _transform.setColumn(3, world.origin.x, world.origin.y, 0, 1);
    return _transform;
}

void SpineBone::setParent(Node* parent) {
    if (_owner && parent != _owner) std::exchange(_owner, nullptr)->forgetBoneNode(_boneIndex);
    Node::setParent(parent);
}

void SpineBone::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_owner) Node::visit(renderer, parentTransform, parentFlags);
}

void SpineBone::visitAtSlot(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    Node::visit(renderer, parentTransform, parentFlags | FLAGS_TRANSFORM_DIRTY);
}

}  // namespace engine::spine
