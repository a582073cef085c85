#include "model/files/ModelFile.h"

#include <algorithm>
#include <cfloat>

#include "math/cross.h"
#include "renderer/image/Image.h"

namespace engine {

// --- MeshData ---

bool MeshData::isSound() const {
    const size_t count = positions.size();
    const auto fit = [count](const auto&... lists) { return ((lists.empty() || lists.size() == count) && ...); };
    return !indices.empty() && indices.size() % 3 == 0 && std::ranges::max(indices) < count &&
           fit(normals, texCoords, secondTexCoords, mapCoords, colors, tangents, weights) &&
           joints.size() == weights.size();
}

void MeshData::addTangents() {
    if (!tangents.empty() || normals.empty() || texCoords.empty()) return;
    const auto placeOf = [&](uint32_t i) {
        return mapCoords.empty() ? texCoords[i] : Vec2(mapCoords[i].z, mapCoords[i].w);
    };
    std::vector<Vec3> alongU(positions.size()), alongV(positions.size());
    for (size_t i = 0; i < indices.size(); i += 3) {
        const uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
        const Vec3 side1 = positions[b] - positions[a], side2 = positions[c] - positions[a];
        const Vec2 step1 = placeOf(b) - placeOf(a), step2 = placeOf(c) - placeOf(a);
        const float turn = step1.x * step2.y < step2.x * step1.y ? -1 : 1;
        for (const uint32_t corner : {a, b, c}) {
            alongU[corner] += (side1 * step2.y - side2 * step1.y) * turn;
            alongV[corner] += (side2 * step1.x - side1 * step2.x) * turn;
        }
    }
    for (size_t i = 0; i < positions.size(); ++i) {
        const Vec3 tangent = (alongU[i] - normals[i] * normals[i].dot(alongU[i])).getNormalized();
        const Vec3 bitangent = cross(normals[i], tangent);
        tangents.emplace_back(tangent.x, tangent.y, tangent.z, bitangent.dot(alongV[i]) < 0 ? -1 : 1);
    }
}

// --- Placing vertices ---

static Mat4 matrixOfVertex(const MeshData& mesh, size_t vertex, const std::vector<Mat4>& joints) {
    if (!mesh.isSkinned()) return joints[0];
    const Vec4& weight = mesh.weights[vertex];
    const float weights[] = {weight.x, weight.y, weight.z, weight.w};
    Mat4 sum, share;
    sum.setZero();
    for (int i = 0; i < 4; ++i) {
        joints[mesh.joints[vertex][i]].multiply(weights[i], &share);
        sum.add(share);
    }
    return sum;
}

/// Normals keep their right angle to the surface, also where the matrix stretches it.
static Vec3 transformNormal(const Mat4& matrix, const Vec3& normal) {
    const Vec3 x(matrix.m), y(matrix.m + 4), z(matrix.m + 8);
    const Vec3 acrossX = cross(y, z), acrossY = cross(z, x), acrossZ = cross(x, y);
    const Vec3 turned = acrossX * normal.x + acrossY * normal.y + acrossZ * normal.z;
    return (x.dot(acrossX) < 0 ? -turned : turned).getNormalized();
}

static MeshData makeStill(const MeshData& mesh, const std::vector<Mat4>& joints, bool mirrored) {
    MeshData still = mesh;
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        const Mat4 matrix = matrixOfVertex(mesh, i, joints);
        matrix.transformPoint(&still.positions[i]);
        if (!mesh.normals.empty()) still.normals[i] = transformNormal(matrix, mesh.normals[i]);
    }
    for (size_t i = 0; mirrored && i < still.indices.size(); i += 3) std::swap(still.indices[i], still.indices[i + 1]);
    still.tangents.clear();
    still.weights.clear();
    still.joints.clear();
    return still;
}

static AABB boxAround(const std::vector<Vec3>& points) {
    AABB box(points[0], points[0]);
    box.updateMinMax(points.data(), static_cast<int>(points.size()));
    return box;
}

// --- ModelFile ---

int NodeDatas::find(const std::string& name) const {
    const auto found = byName.find(name);
    return found == byName.end() ? -1 : found->second;
}

ModelFile::ModelFile() = default;
ModelFile::ModelFile(ModelFile&&) noexcept = default;
ModelFile& ModelFile::operator=(ModelFile&&) noexcept = default;
ModelFile::~ModelFile() = default;

void ModelFile::addStillMesh(const std::string& name, MeshData mesh, int material) {
    ModelData& part = parts.emplace_back();
    part.node = static_cast<int>(nodeDatas.nodes.size());
    part.mesh = static_cast<int>(meshes.size());
    part.material = material;
    nodeDatas.nodes.emplace_back().id = name;
    meshes.push_back(std::move(mesh));
}

int ModelFile::addPicture(const PictureData& picture) {
    const auto index = std::ranges::find(pictures, picture.filename, &PictureData::filename) - pictures.begin();
    if (index == std::ssize(pictures)) pictures.push_back(picture);
    return static_cast<int>(index);
}

/// A name that is taken stays with the node that has it.
static void enterNames(NodeDatas& datas, bool onlyBones) {
    for (int i = 0; i < std::ssize(datas.nodes); ++i) {
        if (datas.nodes[i].isBone || !onlyBones) datas.byName.emplace(datas.nodes[i].id, i);
    }
}

static void finishNodes(NodeDatas& datas) {
    std::vector<NodeData>& nodes = datas.nodes;
    enterNames(datas, true);  // So far only the joints are bones.
    for (int i = 0; i < std::ssize(nodes); ++i) {
        NodeData& node = nodes[i];
        node.end = i + 1;
        node.restWorld = node.rest.getMatrix();
        if (node.parent >= 0) {
            node.restWorld = nodes[node.parent].restWorld * node.restWorld;
            node.isBone |= nodes[node.parent].isBone;
        }
        if (node.isBone) datas.bones.push_back(i);
    }
    enterNames(datas, true);
    enterNames(datas, false);
    for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) {
        if (node->parent >= 0) nodes[node->parent].end = std::max(nodes[node->parent].end, node->end);
    }
}

void ModelFile::finish() {
    finishNodes(nodeDatas);
    for (MeshData& mesh : meshes) mesh.addTangents();
    for (ModelData& part : parts) {
        if (part.skin < 0) {
            part.skin = static_cast<int>(skins.size());
            skins.push_back({{part.node}, {Mat4::IDENTITY}});
            part.mirrored = nodeDatas.nodes[part.node].restWorld.determinant() < 0;
        }
        part.box = boxAround(placeAtRest(part));
    }
}

std::vector<Mat4> ModelFile::getRestJoints(const ModelData& part) const {
    const MeshSkin& skin = skins[part.skin];
    std::vector<Mat4> joints = skin.inverseBindPoses;
    for (size_t i = 0; i < joints.size(); ++i) joints[i] = nodeDatas.nodes[skin.nodes[i]].restWorld * joints[i];
    return joints;
}

std::vector<Vec3> ModelFile::placeAtRest(const ModelData& part) const {
    const MeshData& mesh = meshes[part.mesh];
    const std::vector<Mat4> joints = getRestJoints(part);
    std::vector<Vec3> positions = mesh.positions;
    for (size_t i = 0; i < positions.size(); ++i) matrixOfVertex(mesh, i, joints).transformPoint(&positions[i]);
    return positions;
}

void ModelFile::combine(const ModelFile& other, const Mat4& matrix, const std::string& name) {
    const int firstMaterial = static_cast<int>(materials.size());
    for (MaterialData material : other.materials) {
        for (TextureData& texture : material.textures) texture.picture = addPicture(other.pictures[texture.picture]);
        materials.push_back(std::move(material));
    }
    for (const ModelData& part : other.parts) {
        std::vector<Mat4> joints = other.getRestJoints(part);
        for (Mat4& joint : joints) joint = matrix * joint;
        const bool mirrored = part.mirrored != (matrix.determinant() < 0);
        addStillMesh(name, makeStill(other.meshes[part.mesh], joints, mirrored),
                     part.material < 0 ? -1 : firstMaterial + part.material);
    }
}

}  // namespace engine
