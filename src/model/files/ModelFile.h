#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/RefPtr.h"
#include "math/AABB.h"
#include "math/Vec2.h"
#include "math/Vec4.h"
#include "model/files/NodePose.h"

// What a model file holds, as plain data that any thread may make. Every index in it has been checked.

namespace engine {

class Image;

/// Triangles of one material. The lists of vertex values are empty, or as long as the positions.
struct MeshData {
    std::vector<Vec3> positions;
    std::vector<Vec3> normals;
    std::vector<Vec2> texCoords;  // v = 0 is a picture's bottom.
    std::vector<Vec2> secondTexCoords;
    /// Where the emission (x, y) and the normal map (z, w) lie; empty when both lie as the picture does.
    std::vector<Vec4> mapCoords;
    std::vector<Vec4> colors;
    std::vector<Vec4> tangents;  // w tells on which side the bitangent lies.
    std::vector<Vec4> weights;   // They add up to 1.
    std::vector<std::array<uint16_t, 4>> joints;
    std::vector<uint32_t> indices;

    bool isSkinned() const { return !weights.empty(); }
    /// Are there triangles, and do all lists and indices fit the positions?
    bool isSound() const;
    /// From normals and texture coordinates, where there are both and no tangents yet.
    void addTangents();
};

struct PictureData {
    std::string filename;  // For an embedded one, a name in the texture cache.
    std::string embedded;
    bool hasMipmaps = true;
    RefPtr<Image> image;  // Only between decoding and the making of the texture.
};

/// GL enums. A filter that is 0 is the texture's own.
struct TextureSampling {
    unsigned wrapS = 0x2901;
    unsigned wrapT = 0x2901;
    unsigned minFilter = 0;
    unsigned magFilter = 0;

    /// Filters between levels have the numbers from 0x2700 on.
    bool usesMipmaps() const { return minFilter == 0 || minFilter >= 0x2700; }
    auto operator<=>(const TextureSampling&) const = default;
};

struct TextureData {
    enum Usage { DIFFUSE = 2, EMISSION, NORMAL = 7 };

    Usage usage = DIFFUSE;
    int picture = 0;
    TextureSampling sampling = {};
};

/// Colours are as the screen shows them.
struct MaterialData {
    Vec4 color = Vec4::ONE;
    Vec3 emission;
    std::vector<TextureData> textures;
    bool transparent = false;
    bool alphaTest = false;
    float alphaCutoff = 0.5f;
    bool doubleSided = false;
};

/// What moves the vertices of a mesh: for each joint a node, and the way from the mesh to that node.
struct MeshSkin {
    /// In place of a node: the joint stays with the model itself.
    static constexpr int NO_NODE = -1;

    std::vector<int> nodes;
    std::vector<Mat4> inverseBindPoses;
};

/// A mesh as a node shows it. A rigid mesh has a skin too, of one joint.
struct ModelData {
    int node = 0;
    int mesh = 0;
    int material = -1;  // Below 0: plain white.
    int skin = -1;
    AABB box;               // At rest.
    bool mirrored = false;  // Its node turns the triangles inside out.
};

struct NodeData {
    std::string id;
    int parent = -1;
    int end = 0;  // The nodes below it are those up to here.
    NodePose rest;
    Mat4 restWorld;
    bool isBone = false;
};

/// Depth first, so that parents come before their children.
struct NodeDatas {
    std::vector<NodeData> nodes;
    std::vector<int> bones;
    std::unordered_map<std::string, int> byName;

    /// The first of that name, or -1. Joints go before other bones, and these before the rest: modelling tools let a
    /// mesh be named as a bone is.
    int find(const std::string& name) const;
};

struct ModelFile {
    ModelFile();
    ModelFile(ModelFile&&) noexcept;
    ModelFile& operator=(ModelFile&&) noexcept;
    ~ModelFile();

    NodeDatas nodeDatas;
    std::vector<ModelData> parts;
    std::vector<MeshData> meshes;
    std::vector<MaterialData> materials;  // A material's id is its index.
    std::vector<MeshSkin> skins;
    std::vector<PictureData> pictures;

    /// A mesh that stands at the model's origin, with a node of its own.
    void addStillMesh(const std::string& name, MeshData mesh, int material);
    /// Gives its index. One that is here already by its name isn't taken again, since each would be decoded.
    int addPicture(const PictureData& picture);
    /// For readers, at their end: works out what follows from nodes and parts. A part without a skin gets a rigid one.
    void finish();

    /// For each joint of the part, the way from the mesh to the model at rest.
    std::vector<Mat4> getRestJoints(const ModelData& part) const;
    std::vector<Vec3> placeAtRest(const ModelData& part) const;
    /// Appends the other's meshes as they stand at rest, moved by the matrix and under this name.
    void combine(const ModelFile& other, const Mat4& matrix, const std::string& name);
};

}  // namespace engine
