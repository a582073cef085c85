#pragma once

#include <span>
#include <vector>

#include "model/Sprite3DData.h"

namespace engine {

/// The nodes of one model as they stand now, in the file's order. Bones are the skins' joints and the nodes below them.
class Skeleton3D {
public:
    /// Without nodes.
    Skeleton3D() = default;
    /// At rest.
    explicit Skeleton3D(Sprite3DData* data);

    Sprite3DData* getData() const { return _data; }
    const NodeDatas& getNodeDatas() const;
    size_t getBoneCount() const { return getNodeDatas().bones.size(); }
    /// The bones that hang on no other.
    size_t getRootCount() const;
    std::vector<std::string> getBoneNames() const;
    /// The bone's node, or -1.
    int findBone(const std::string& name) const;

    const std::vector<NodePose>& getPose() const { return _pose; }
    /// Puts all nodes to rest, and gives their poses to be changed.
    std::span<NodePose> resetPose();
    /// Between different files, nodes are matched by name.
    void copyPose(const Skeleton3D& source);

    /// From each node to the model.
    const std::vector<Mat4>& getWorldMatrices() const;
    /// Writes three rows for each of these joints of the skin, and returns the end.
    Vec4* writePalette(const MeshSkin& skin, std::span<const uint16_t> joints, Vec4* rows) const;

private:
    RefPtr<Sprite3DData> _data;
    std::vector<NodePose> _pose;
    mutable std::vector<Mat4> _world;
    mutable bool _worldDirty = true;
};

}  // namespace engine
