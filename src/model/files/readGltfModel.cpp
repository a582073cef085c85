#include <algorithm>
#include <charconv>
#include <map>
#include <tuple>

#include "base/log.h"
#include "model/files/readGltfMesh.h"
#include "renderer/image/Image.h"

namespace engine {

namespace {

NodePose poseOf(const tinygltf::Node& node) {
    float translation[] = {0, 0, 0}, rotation[] = {0, 0, 0, 1}, scale[] = {1, 1, 1};
    GltfDocument::readNumbers(node.translation, translation);
    GltfDocument::readNumbers(node.rotation, rotation);
    GltfDocument::readNumbers(node.scale, scale);
    NodePose pose{Vec3(translation), Quaternion(rotation).getNormalized(), Vec3(scale)};
    if (!node.matrix.empty()) {
        Mat4 matrix;
        GltfDocument::readNumbers(node.matrix, matrix.m);
        matrix.decompose(&pose.scale, &pose.rotation, &pose.translation);
    }
    return pose;
}

bool hasTriangles(const tinygltf::Primitive& primitive) {
    return primitive.mode >= TINYGLTF_MODE_TRIANGLES && primitive.mode <= TINYGLTF_MODE_TRIANGLE_FAN &&
           primitive.attributes.contains("POSITION");
}

/// What the sampler leaves open, or gets wrong, stays as it is without one.
TextureSampling samplingOf(const tinygltf::Sampler& sampler) {
    TextureSampling sampling;
    const auto take = [](unsigned& setting, int value, std::initializer_list<int> known) {
        if (std::ranges::count(known, value)) setting = value;
    };
    const auto wraps = {TINYGLTF_TEXTURE_WRAP_CLAMP_TO_EDGE, TINYGLTF_TEXTURE_WRAP_MIRRORED_REPEAT};
    const auto filters = {TINYGLTF_TEXTURE_FILTER_NEAREST, TINYGLTF_TEXTURE_FILTER_LINEAR};
    take(sampling.wrapS, sampler.wrapS, wraps);
    take(sampling.wrapT, sampler.wrapT, wraps);
    take(sampling.magFilter, sampler.magFilter, filters);
    take(sampling.minFilter, sampler.minFilter, filters);
    take(sampling.minFilter, sampler.minFilter,
         {TINYGLTF_TEXTURE_FILTER_NEAREST_MIPMAP_NEAREST, TINYGLTF_TEXTURE_FILTER_LINEAR_MIPMAP_NEAREST,
          TINYGLTF_TEXTURE_FILTER_NEAREST_MIPMAP_LINEAR, TINYGLTF_TEXTURE_FILTER_LINEAR_MIPMAP_LINEAR});
    return sampling;
}

/// "%20" becomes a blank.
std::string unescaped(const std::string& uri) {
    std::string name;
    for (size_t i = 0; i < uri.size(); ++i) {
        uint8_t letter = 0;
        const char* digits = uri.data() + i + 1;
        const bool escaped =
            uri[i] == '%' && i + 2 < uri.size() && std::from_chars(digits, digits + 2, letter, 16).ptr == digits + 2;
        name += escaped ? static_cast<char>(letter) : uri[i];
        i += escaped ? 2 : 0;
    }
    return name;
}

class ModelReader {
public:
    ModelReader(std::string_view bytes, const std::string& path) : _document(bytes, path), _path(path) {}

    ModelFile read() {
        const std::string ignored = _document.getIgnoredExtensions();
        if (!ignored.empty()) log("The model %s is shown without %s", _path.c_str(), ignored.c_str());
        readNodes();
        for (const tinygltf::Skin& skin : _document->skins) readSkin(skin);
        for (const tinygltf::Material& material : _document->materials) readMaterial(material);
        for (const int node : _shownNodes) readParts(node);
        return std::move(_file);
    }

private:
    static constexpr int unread = -1;

    /// The shown scene's come first. The others may still be joints, or be animated.
    void readNodes() {
        const std::vector<tinygltf::Node>& nodes = _document->nodes;
        _nodeIndices.assign(nodes.size(), unread);
        std::vector<bool> isChild(nodes.size());
        for (const tinygltf::Node& node : nodes) {
            for (const int child : node.children) {
                GltfDocument::at(nodes, child);
                isChild[child] = true;
            }
        }
        const bool hasScenes = !_document->scenes.empty();
        if (hasScenes) {
            const int scene = std::max(_document->defaultScene, 0);
            for (const int root : GltfDocument::at(_document->scenes, scene).nodes) readTree(root, true);
        }
        for (int node = 0; node < std::ssize(nodes); ++node) {
            if (!isChild[node] && _nodeIndices[node] == unread) readTree(node, !hasScenes);
        }
        requireOfModel(_file.nodeDatas.nodes.size() == nodes.size(), "its nodes form a circle");
    }

    /// Without recursion: a chain of nodes may be of any length.
    void readTree(int root, bool shown) {
        std::vector<std::pair<int, int>> waiting{{root, -1}};
        while (!waiting.empty()) {
            const auto [index, parent] = waiting.back();
            waiting.pop_back();
            const tinygltf::Node& source = GltfDocument::at(_document->nodes, index);
            requireOfModel(_nodeIndices[index] == unread, "its nodes form a circle");
            _nodeIndices[index] = static_cast<int>(_file.nodeDatas.nodes.size());
            NodeData& node = _file.nodeDatas.nodes.emplace_back();
            node.id = _document.getNodeName(index);
            node.parent = parent;
            node.rest = poseOf(source);
            if (shown && source.mesh != -1) _shownNodes.push_back(index);
            for (auto child = source.children.rbegin(); child != source.children.rend(); ++child) {
                waiting.emplace_back(*child, _nodeIndices[index]);
            }
        }
    }

    void readSkin(const tinygltf::Skin& source) {
        MeshSkin& skin = _file.skins.emplace_back();
        for (const int joint : source.joints) {
            skin.nodes.push_back(GltfDocument::at(_nodeIndices, joint));
            _file.nodeDatas.nodes[skin.nodes.back()].isBone = true;
        }
        if (source.inverseBindMatrices != -1) {
            skin.inverseBindPoses = _document.readMatrices(source.inverseBindMatrices);
            requireOfModel(skin.inverseBindPoses.size() >= skin.nodes.size(), "a skin lacks matrices");
        }
        skin.inverseBindPoses.resize(skin.nodes.size());
    }

    void readMaterial(const tinygltf::Material& source) {
        MaterialData material;
        float color[] = {1, 1, 1, 1}, emission[] = {0, 0, 0};
        GltfDocument::readNumbers(source.pbrMetallicRoughness.baseColorFactor, color);
        GltfDocument::readNumbers(source.emissiveFactor, emission);
        material.color = toScreenColor(Vec4(color));
        const Vec4 glow = toScreenColor({emission[0], emission[1], emission[2], 1});
        material.emission = {glow.x, glow.y, glow.z};
        material.transparent = source.alphaMode == "BLEND";
        material.alphaTest = source.alphaMode == "MASK";
        material.alphaCutoff = static_cast<float>(std::clamp(source.alphaCutoff, 0.0, 2.0));
        material.doubleSided = source.doubleSided;
        addTexture(material, source.pbrMetallicRoughness.baseColorTexture.index, TextureData::DIFFUSE);
        addTexture(material, source.emissiveTexture.index, TextureData::EMISSION);
        addTexture(material, source.normalTexture.index, TextureData::NORMAL);
        _file.materials.push_back(std::move(material));
    }

    void addTexture(MaterialData& material, int index, TextureData::Usage usage) {
        if (index == -1) return;
        const tinygltf::Texture& source = GltfDocument::at(_document->textures, index);
        if (source.source == -1) return;
        TextureData texture{.usage = usage, .picture = findPicture(source.source)};
        if (source.sampler != -1) {
            texture.sampling = samplingOf(GltfDocument::at(_document->samplers, source.sampler));
        }
        _file.pictures[texture.picture].hasMipmaps |= texture.sampling.usesMipmaps();
        material.textures.push_back(texture);
    }

    /// Only the pictures that are used are taken over, each once.
    int findPicture(int index) {
        const tinygltf::Image& image = GltfDocument::at(_document->images, index);
        const auto [known, isNew] = _pictures.emplace(index, static_cast<int>(_file.pictures.size()));
        if (!isNew) return known->second;

        PictureData& picture = _file.pictures.emplace_back();
        picture.hasMipmaps = false;
        const std::span<const unsigned char> bytes =
            image.bufferView != -1 ? _document.getBufferView(image.bufferView) : std::span(image.image);
        _document.spend(bytes.size() / sizeof(Vec4));
        picture.embedded.assign(bytes.begin(), bytes.end());
        picture.filename =
            image.uri.empty() ? _path + "#image" + std::to_string(index) : pathBesideModel(_path, unescaped(image.uri));
        return known->second;
    }

    void readParts(int nodeIndex) {
        const tinygltf::Node& node = _document->nodes[nodeIndex];
        for (const tinygltf::Primitive& primitive : GltfDocument::at(_document->meshes, node.mesh).primitives) {
            _document.spend(1);
            if (!hasTriangles(primitive)) continue;
            ModelData part;
            part.node = _nodeIndices[nodeIndex];
            part.mesh = findMesh(primitive, node.skin != -1);
            part.material = primitive.material;
            const MeshData& mesh = _file.meshes[part.mesh];
            if (mesh.indices.empty()) continue;

            constexpr size_t costOfPart = 256;
            _document.spend(costOfPart + mesh.positions.size());
            if (part.material != -1) GltfDocument::at(_file.materials, part.material);
            if (mesh.isSkinned()) part.skin = checkSkin(mesh, node.skin);
            _file.parts.push_back(part);
        }
    }

    /// Nodes that show the same primitive share its vertices.
    int findMesh(const tinygltf::Primitive& primitive, bool withSkin) {
        const auto [known, isNew] = _meshes.emplace(std::pair(&primitive, withSkin), std::ssize(_file.meshes));
        if (isNew) _file.meshes.push_back(readGltfMesh(_document, primitive, withSkin));
        return known->second;
    }

    int checkSkin(const MeshData& mesh, int skin) {
        const size_t jointCount = GltfDocument::at(_file.skins, skin).nodes.size();
        _document.spend(jointCount);
        for (const auto& joints : mesh.joints) {
            requireOfModel(std::ranges::max(joints) < jointCount, "a vertex names a joint that its skin lacks");
        }
        return skin;
    }

    GltfDocument _document;
    const std::string& _path;
    ModelFile _file;
    // From the file's numbers to ours.
    std::vector<int> _nodeIndices;
    std::map<int, int> _pictures;
    std::map<std::pair<const tinygltf::Primitive*, bool>, int> _meshes;
    std::vector<int> _shownNodes;  // Those with a mesh, by the file's numbers.
};

}  // namespace

ModelFile readGltfModel(std::string_view bytes, const std::string& path) {
    return ModelReader(bytes, path).read();
}

}  // namespace engine
