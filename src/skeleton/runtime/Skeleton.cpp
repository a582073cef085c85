#include "skeleton/runtime/Skeleton.h"

#include <algorithm>
#include <span>

namespace engine::spine {

Skeleton::Skeleton(const SkeletonData& skeletonData)
    : data(skeletonData),
      bones(data.bones.size()),
      slots(data.slots.size()),
      ikConstraints(data.ikConstraints),
      transformConstraints(data.transformConstraints),
      _defaultSkin(findByName(data.skins, defaultSkinName)) {
    for (size_t i = 0; i < bones.size(); ++i) {
        bones[i].data = &data.bones[i];
        bones[i].pose = data.bones[i].setup;
        if (data.bones[i].parent) bones[i].parent = &bones[*data.bones[i].parent];
    }
    for (size_t i = 0; i < slots.size(); ++i) {
        slots[i].data = &data.slots[i];
        slots[i].color = data.slots[i].color;
        setAttachment(i, data.slots[i].attachmentName);
        drawOrder.push_back(i);
    }
    updateWorldTransforms();
}

// --- Skins ---

bool Skeleton::setSkin(std::string_view name) {
    const Skin* skin = findByName(data.skins, name);
    if (!skin) return false;
    _skin = skin;
    for (size_t slot = 0; slot < slots.size(); ++slot) lookUpAttachment(slot);
    return true;
}

const Attachment* Skeleton::findAttachment(size_t slot, std::string_view name) const {
    if (name.empty()) return nullptr;
    const Attachment* found = _skin ? _skin->find(slot, name) : nullptr;
    return found || !_defaultSkin ? found : _defaultSkin->find(slot, name);
}

void Skeleton::setAttachment(size_t slot, std::string_view name) {
    if (slots[slot].attachmentName == name) return;
    slots[slot].attachmentName = name;
    lookUpAttachment(slot);
}

void Skeleton::lookUpAttachment(size_t index) {
    Slot& slot = slots[index];
    const Attachment* attachment = findAttachment(index, slot.attachmentName);
    if (attachment != slot.attachment) slot.deform.clear();
    slot.attachment = attachment;
}

// --- Bones ---

static BoneTransform transformOf(const BonePose& pose) {
    const Vec2 x = direction(pose.rotation + pose.shear.x);
    const Vec2 y = pose.shear.x == pose.shear.y ? x : direction(pose.rotation + pose.shear.y);
    return {x * pose.scale.x, Vec2(-y.y, y.x) * pose.scale.y, pose.position};
}

/// The space in which the bone's axes lie: as much of its parent's as it inherits.
static BoneTransform inheritedAxes(const Bone& bone) {
    if (!bone.parent) return {};
    const BoneTransform& parent = bone.parent->world;
    if (bone.data->inheritRotation && bone.data->inheritScale) return parent;
    BoneTransform axes;
    if (bone.data->inheritRotation) axes.turn(angleOf(parent.xAxis));
    if (bone.data->inheritScale) axes = {{lengthOf(parent.xAxis), 0}, {0, lengthOf(parent.yAxis)}, {}};
    return axes;
}

static void placeInWorld(Bone& bone) {
    const BoneTransform axes = inheritedAxes(bone);
    bone.world = {axes.vectorOut(bone.local.xAxis), axes.vectorOut(bone.local.yAxis),
                  bone.parent ? bone.parent->world.pointOut(bone.local.origin) : bone.local.origin};
}

void Skeleton::updateWorldTransforms() {
    for (Bone& bone : bones) {
        bone.local = transformOf(bone.pose);
        placeInWorld(bone);
    }
    for (const IkConstraint& constraint : ikConstraints) apply(constraint);
    for (const TransformConstraint& constraint : transformConstraints) {
        for (const size_t bone : constraint.bones) apply(constraint, bones[bone]);
    }
}

void Skeleton::carryAlong(Bone& first) {
    const std::span later(&first, bones.data() + bones.size());
    for (Bone& bone : later) {
        bone.moved = &bone == &first || (bone.parent && bone.parent->moved);
        if (bone.moved) placeInWorld(bone);
    }
    for (Bone& bone : later) bone.moved = false;
}

// --- Inverse kinematics ---

void Skeleton::turnBone(Bone& bone, float angle) {
    bone.local.turn(angle);
    carryAlong(bone);
}

/// The turn that points the bone's x axis at the target.
static float turnTowards(const Vec2& target, const Bone& bone) {
    const BoneTransform axes = inheritedAxes(bone);
    if (axes.isFlat()) return 0;
    return shorterWay(angleOf(axes.vectorIn(target - bone.world.origin)) - angleOf(bone.local.xAxis));
}

/// The turn of the parent that brings the joint to where the child spans the rest of the way.
static float turnOfJoint(const Vec2& target, const Bone& parent, const Bone& child, float bendDirection) {
    const BoneTransform axes = inheritedAxes(parent);
    if (axes.isFlat()) return 0;
    const Vec2 toJoint = axes.vectorIn(child.world.origin - parent.world.origin);
    const Vec2 toTarget = axes.vectorIn(target - parent.world.origin);
    const float upper = lengthOf(toJoint), way = lengthOf(toTarget);
    const float lower = lengthOf(axes.vectorIn(child.world.xAxis * child.data->length));
    if (upper == 0 || way == 0) return 0;
    const float cosine = std::clamp((upper * upper + way * way - lower * lower) / (2 * upper * way), -1.0f, 1.0f);
    return shorterWay(angleOf(toTarget) - std::acos(cosine) * degreesPerRadian * bendDirection - angleOf(toJoint));
}

void Skeleton::reachFor(const Vec2& target, Bone& parent, Bone& child, const IkConstraint& constraint) {
    // Under a parent that is scaled unevenly the child's length changes as it turns: a few rounds settle that.
    constexpr int maxRounds = 12;
    float parentTurn = 0, childTurn = 0;
    for (int round = 0; round < maxRounds; ++round) {
        const float joint = turnOfJoint(target, parent, child, constraint.bendDirection);
        if (round > 0 && std::fabs(joint) < 0.01f) break;
        turnBone(parent, joint);
        const float tip = turnTowards(target, child);
        turnBone(child, tip);
        parentTurn += joint;
        childTurn += tip;
    }
    if (constraint.mix == 1) return;
    turnBone(child, shorterWay(childTurn) * (constraint.mix - 1));
    turnBone(parent, shorterWay(parentTurn) * (constraint.mix - 1));
}

void Skeleton::apply(const IkConstraint& constraint) {
    if (constraint.mix == 0) return;
    const Vec2 target = bones[constraint.target].world.origin;
    if (constraint.bones.size() == 1) {
        Bone& bone = bones[constraint.bones[0]];
        turnBone(bone, turnTowards(target, bone) * constraint.mix);
    } else if (constraint.bones.size() == 2) {
        reachFor(target, bones[constraint.bones[0]], bones[constraint.bones[1]], constraint);
    }
}

// --- Transform constraints ---

static void stretchTowards(Vec2& axis, float goal, float mix) {
    const float length = lengthOf(axis);
    if (length > 0) axis *= (length + (goal - length) * mix) / length;
}

static float angleBetweenAxes(const BoneTransform& transform) {
    return angleOf(transform.yAxis) - angleOf(transform.xAxis);
}

static BoneTransform constrained(BoneTransform world, const BoneTransform& target, const TransformConstraint& by) {
    const auto& [rotateMix, translateMix, scaleMix, shearMix] = by.mixes;
    world.turn(shorterWay(angleOf(target.xAxis) + by.rotation - angleOf(world.xAxis)) * rotateMix);
    world.origin += (target.pointOut(by.position) - world.origin) * translateMix;
    stretchTowards(world.xAxis, lengthOf(target.xAxis) + by.scale.x, scaleMix);
    stretchTowards(world.yAxis, lengthOf(target.yAxis) + by.scale.y, scaleMix);
    const float shear = shorterWay(angleBetweenAxes(target) + by.shearY - angleBetweenAxes(world));
    world.yAxis = turned(world.yAxis, shear * shearMix);
    return world;
}

void Skeleton::apply(const TransformConstraint& constraint, Bone& bone) {
    const BoneTransform axes = inheritedAxes(bone), parent = bone.parent ? bone.parent->world : BoneTransform();
    if (axes.isFlat() || parent.isFlat()) return;
    const BoneTransform world = constrained(bone.world, bones[constraint.target].world, constraint);
    // Kept as a local transform, so that a later constraint on an ancestor carries the result along.
    bone.local = {axes.vectorIn(world.xAxis), axes.vectorIn(world.yAxis),
                  parent.vectorIn(world.origin - parent.origin)};
    carryAlong(bone);
}

}  // namespace engine::spine
