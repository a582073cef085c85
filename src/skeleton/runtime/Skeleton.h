#pragma once

#include <string_view>
#include <vector>

#include "skeleton/runtime/BoneTransform.h"
#include "skeleton/runtime/SkeletonData.h"

namespace engine::spine {

struct Bone {
    const BoneData* data = nullptr;
    const Bone* parent = nullptr;
    BonePose pose;        // What timelines change.
    BoneTransform local;  // The pose, with what the constraints have made of it.
    BoneTransform world;  // In the skeleton's space.
    bool moved = false;   // Only while descendants are carried along.
};

struct Slot {
    const SlotData* data = nullptr;
    Tint color = untinted;
    std::string_view attachmentName;
    const Attachment* attachment = nullptr;
    std::vector<Vec2> deform;  // Added to the points of the mesh; empty while nothing deforms it.
};

/// One figure in its present pose. It begins in the setup pose, and nothing returns to that by itself.
class Skeleton {
public:
    /// The data must outlive it.
    explicit Skeleton(const SkeletonData& skeletonData);
    Skeleton(const Skeleton&) = delete;
    Skeleton& operator=(const Skeleton&) = delete;

    /// Works out where the bones are: from their poses, then by the constraints.
    void updateWorldTransforms();

    /// False, and no change, for an unknown name.
    bool setSkin(std::string_view name);
    /// Null until one is set.
    const Skin* getSkin() const { return _skin; }
    const Skin* getDefaultSkin() const { return _defaultSkin; }
    /// In the current skin, then in the default one.
    const Attachment* findAttachment(size_t slot, std::string_view name) const;
    /// The name must be one of the data's own texts: the slot keeps it for the next skin.
    void setAttachment(size_t slot, std::string_view name);

    /// Hands `place` the number and the position of each vertex of the mesh that the slot shows.
    template <typename Place>
    void placeMesh(const Slot& slot, Place place) const;

    const SkeletonData& data;
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<size_t> drawOrder;  // Slots, from back to front.
    // Copies, since timelines change their mixes.
    std::vector<IkConstraint> ikConstraints;
    std::vector<TransformConstraint> transformConstraints;

private:
    void lookUpAttachment(size_t slot);

    /// Places the bone and its descendants anew after a change of its local transform.
    void carryAlong(Bone& bone);
    void turnBone(Bone& bone, float angle);
    void reachFor(const Vec2& target, Bone& parent, Bone& child, const IkConstraint& constraint);
    void apply(const IkConstraint& constraint);
    void apply(const TransformConstraint& constraint, Bone& bone);

    const Skin* _skin = nullptr;
    const Skin* _defaultSkin;
};

template <typename Place>
void Skeleton::placeMesh(const Slot& slot, Place place) const {
    const Geometry& mesh = *slot.attachment->geometry;
    const auto point = [&](size_t i) { return slot.deform.empty() ? mesh.points[i] : mesh.points[i] + slot.deform[i]; };
    if (mesh.weightCounts.empty()) {
        const BoneTransform& world = bones[slot.data->bone].world;
        for (size_t i = 0; i < mesh.uvs.size(); ++i) place(i, world.pointOut(point(i)));
        return;
    }
    for (size_t vertex = 0, i = 0; vertex < mesh.uvs.size(); ++vertex) {
        Vec2 sum;
        for (const size_t end = i + mesh.weightCounts[vertex]; i < end; ++i) {
            sum += bones[mesh.weights[i].bone].world.pointOut(point(i)) * mesh.weights[i].share;
        }
        place(vertex, sum);
    }
}

}  // namespace engine::spine
