#include "model/files/readGltfMesh.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {

// --- Triangles and joints ---

namespace {

std::vector<uint32_t> toTriangles(std::vector<uint32_t> corners, int mode) {
    if (mode == TINYGLTF_MODE_TRIANGLES) {
        corners.resize(corners.size() / 3 * 3);
        return corners;
    }
    std::vector<uint32_t> triangles;
    for (size_t i = 2; i < corners.size(); ++i) {
        if (mode == TINYGLTF_MODE_TRIANGLE_FAN) {
            triangles.insert(triangles.end(), {corners[i - 1], corners[i], corners[0]});
        } else {
            // Every second triangle of a strip runs the other way round.
            triangles.insert(triangles.end(), {corners[i - 2], corners[i - 1 + i % 2], corners[i - i % 2]});
        }
    }
    return triangles;
}

/// Makes the weights add up to 1. A joint without weight may have any number in a file: it gets one that is in use.
void takeJoints(MeshData& mesh, const std::vector<Vec4>& joints) {
    requireOfModel(joints.size() == mesh.weights.size(), "its joints and weights don't match");
    for (size_t i = 0; i < joints.size(); ++i) {
        Vec4& weight = mesh.weights[i];
        weight = Vec4::map([](float part) { return std::max(part, 0.0f); }, weight);
        weight = weight.sum() > 1e-6f ? weight * (1 / weight.sum()) : Vec4::UNIT_X;

        const float weights[] = {weight.x, weight.y, weight.z, weight.w};
        const float numbers[] = {joints[i].x, joints[i].y, joints[i].z, joints[i].w};
        const float heaviest = numbers[std::ranges::max_element(weights) - weights];
        auto& taken = mesh.joints.emplace_back();
        for (int j = 0; j < 4; ++j) {
            const float number = weights[j] > 0 ? numbers[j] : heaviest;
            requireOfModel(number >= 0 && number <= UINT16_MAX, "a vertex names a joint that its skin lacks");
            taken[j] = static_cast<uint16_t>(number);
        }
    }
}

}  // namespace

// --- Pictures and colours ---

namespace {

/// Where a picture lies on a mesh: the coordinates that it names, as the modelling tool has moved them.
struct Placement {
    int coords = 0;
    float offset[2] = {0, 0};
    float rotation[1] = {0};
    float scale[2] = {1, 1};

    bool operator==(const Placement&) const = default;
};

/// Leaves `numbers` alone when the extension gives none.
void readNumbers(const tinygltf::Value& extension, const char* name, std::span<float> numbers) {
    if (!extension.Has(name)) return;
    const tinygltf::Value& given = extension.Get(name);
    std::vector<double> list;
    if (given.IsNumber()) list.push_back(given.GetNumberAsDouble());
    for (size_t i = 0; i < given.ArrayLen(); ++i) list.push_back(given.Get(static_cast<int>(i)).GetNumberAsDouble());
    GltfDocument::readNumbers(list, numbers);
}

template <typename TextureInfo>
Placement placementOf(const TextureInfo& texture) {
    Placement placement{.coords = texture.texCoord};
    const auto found = texture.extensions.find(GltfDocument::TEXTURE_TRANSFORM);
    if (found == texture.extensions.end()) return placement;
    const tinygltf::Value& transform = found->second;
    readNumbers(transform, "offset", placement.offset);
    readNumbers(transform, "rotation", placement.rotation);
    readNumbers(transform, "scale", placement.scale);
    if (transform.Has("texCoord")) placement.coords = transform.Get("texCoord").GetNumberAsInt();
    return placement;
}

}  // namespace

Vec4 toScreenColor(const Vec4& light) {
    const auto shown = [](float part) {
        return part <= 0.0031308f ? part * 12.92f : 1.055f * std::pow(part, 1 / 2.4f) - 0.055f;
    };
    return {shown(light.x), shown(light.y), shown(light.z), light.w};
}

// --- The mesh ---

namespace {

class MeshReader {
public:
    MeshReader(GltfDocument& document, const tinygltf::Primitive& primitive)
        : _document(document), _primitive(primitive) {}

    MeshData read(bool withSkin) {
        for (const Vec4& v : readList("POSITION", 3, 3)) _mesh.positions.emplace_back(v.x, v.y, v.z);
        for (const Vec4& v : readList("NORMAL", 3, 3)) _mesh.normals.emplace_back(v.x, v.y, v.z);
        _mesh.tangents = readList("TANGENT", 4, 4);
        for (const Vec4& light : readList("COLOR_0", 3, 4)) _mesh.colors.push_back(toScreenColor(light));
        readAllCoords();
        if (withSkin) {
            _mesh.weights = readList("WEIGHTS_0", 4, 4);
            takeJoints(_mesh, readList("JOINTS_0", 4, 4));
        }
        std::vector<uint32_t> corners(_mesh.positions.size());
        std::iota(corners.begin(), corners.end(), 0);
        if (_primitive.indices != -1) corners = _document.readIndices(_primitive.indices);
        _mesh.indices = toTriangles(std::move(corners), _primitive.mode);
        requireOfModel(_mesh.indices.empty() || _mesh.isSound(), "its vertices and indices don't match");
        return std::move(_mesh);
    }

private:
    std::vector<Vec4> readList(const std::string& name, int fewest, int most) {
        const auto found = _primitive.attributes.find(name);
        return found == _primitive.attributes.end() ? std::vector<Vec4>()
                                                    : _document.readVectors(found->second, fewest, most);
    }

    std::vector<Vec2> readCoords(const Placement& placement) {
        const float cosine = std::cos(placement.rotation[0]), sine = std::sin(placement.rotation[0]);
        std::vector<Vec2> coords;
        for (const Vec4& v : readList("TEXCOORD_" + std::to_string(placement.coords), 2, 2)) {
            const Vec2 scaled(v.x * placement.scale[0], v.y * placement.scale[1]);
            coords.emplace_back(placement.offset[0] + scaled.x * cosine + scaled.y * sine,
                                1 - (placement.offset[1] + scaled.y * cosine - scaled.x * sine));
        }
        return coords;
    }

    void readAllCoords() {
        static const tinygltf::Material plain;
        const int index = _primitive.material;
        const tinygltf::Material& material = index == -1 ? plain : GltfDocument::at(_document->materials, index);
        const Placement picture = placementOf(material.pbrMetallicRoughness.baseColorTexture);
        const auto placementOfMap = [&](const auto& map) { return map.index == -1 ? picture : placementOf(map); };
        const Placement emission = placementOfMap(material.emissiveTexture),
                        bumps = placementOfMap(material.normalTexture);
        _mesh.texCoords = readCoords(picture);
        _mesh.secondTexCoords = readCoords({.coords = 1});
        if (emission == picture && bumps == picture) return;

        std::vector<Vec2> first = readCoords(emission), second = readCoords(bumps);
        first.resize(_mesh.positions.size());
        second.resize(_mesh.positions.size());
        for (size_t i = 0; i < first.size(); ++i) {
            _mesh.mapCoords.emplace_back(first[i].x, first[i].y, second[i].x, second[i].y);
        }
    }

    GltfDocument& _document;
    const tinygltf::Primitive& _primitive;
    MeshData _mesh;
};

}  // namespace

MeshData readGltfMesh(GltfDocument& document, const tinygltf::Primitive& primitive, bool withSkin) {
    return MeshReader(document, primitive).read(withSkin);
}

}  // namespace engine
