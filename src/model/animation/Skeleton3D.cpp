#include "model/animation/Skeleton3D.h"

#include <algorithm>

namespace engine {

Skeleton3D::Skeleton3D(Sprite3DData* data) : _data(data), _pose(data->getNodeDatas().nodes.size()) {
    resetPose();
}

const NodeDatas& Skeleton3D::getNodeDatas() const {
    static const NodeDatas none;
    return _data ? _data->getNodeDatas() : none;
}

size_t Skeleton3D::getRootCount() const {
    const std::vector<NodeData>& nodes = getNodeDatas().nodes;
    return std::ranges::count_if(
        nodes, [&](const NodeData& node) { return node.isBone && (node.parent < 0 || !nodes[node.parent].isBone); });
}

std::vector<std::string> Skeleton3D::getBoneNames() const {
    std::vector<std::string> names;
    for (const int bone : getNodeDatas().bones) names.push_back(getNodeDatas().nodes[bone].id);
    return names;
}

int Skeleton3D::findBone(const std::string& name) const {
    const int node = getNodeDatas().find(name);
    return node >= 0 && getNodeDatas().nodes[node].isBone ? node : -1;
}

std::span<NodePose> Skeleton3D::resetPose() {
    std::ranges::transform(getNodeDatas().nodes, _pose.begin(), &NodeData::rest);
    _worldDirty = true;
    return _pose;
}

void Skeleton3D::copyPose(const Skeleton3D& source) {
    _worldDirty = true;
    if (source._data == _data) {
        _pose = source._pose;
        return;
    }
    for (size_t i = 0; i < _pose.size(); ++i) {
        const int node = source.getNodeDatas().find(getNodeDatas().nodes[i].id);
        if (node >= 0) _pose[i] = source._pose[node];
    }
}

const std::vector<Mat4>& Skeleton3D::getWorldMatrices() const {
    if (!_worldDirty) return _world;
    const std::vector<NodeData>& nodes = getNodeDatas().nodes;
    _world.resize(nodes.size());
    for (size_t i = 0; i < nodes.size(); ++i) {
        const Mat4 local = _pose[i].getMatrix();
        _world[i] = nodes[i].parent < 0 ? local : _world[nodes[i].parent] * local;
    }
    _worldDirty = false;
    return _world;
}

Vec4* Skeleton3D::writePalette(const MeshSkin& skin, std::span<const uint16_t> joints, Vec4* rows) const {
    const std::vector<Mat4>& world = getWorldMatrices();
    for (const uint16_t joint : joints) {
        const int node = skin.nodes[joint];
        const Mat4 matrix = (node == MeshSkin::NO_NODE ? Mat4::IDENTITY : world[node]) * skin.inverseBindPoses[joint];
        const float* m = matrix.m;
        for (int row = 0; row < 3; ++row) *rows++ = {m[row], m[row + 4], m[row + 8], m[row + 12]};
    }
    return rows;
}

}  // namespace engine
