#include <tiny_obj_loader.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <span>
#include <sstream>
#include <tuple>

#include "base/log.h"
#include "files/FileUtils.h"
#include "model/files/modelReaders.h"
#include "model/files/triangulate.h"
#include "renderer/image/Image.h"

namespace engine {

namespace {

/// All that stands behind the first "mtllib".
std::string materialsLine(std::string_view bytes) {
    constexpr std::string_view keyword = "mtllib ";
    const size_t start = bytes.find(keyword);
    if (start == std::string_view::npos) return {};
    bytes.remove_prefix(start + keyword.size());
    return std::string(bytes.substr(0, bytes.find_first_of("\r\n")));
}

class MaterialsBeside : public tinyobj::MaterialReader {
public:
    MaterialsBeside(std::string_view bytes, const std::string& path)
        : _path(path), _wholeLine(pathBesideModel(path, materialsLine(bytes))) {}

    bool operator()(const std::string& name, std::vector<tinyobj::material_t>* materials,
                    std::map<std::string, int>* byName, std::string* warning, std::string* error) override {
        FileUtils* files = FileUtils::getInstance();
        std::string file = pathBesideModel(_path, name);
        // The library cuts the line at blanks and drops backslashes, but modelling tools write one name as it is.
        if (!files->isFileExist(file) && files->isFileExist(_wholeLine)) file = _wholeLine;
        std::istringstream text(files->getStringFromFile(file));
        if (text.view().empty()) {
            logError("ERROR: the materials %s of %s are missing", file.c_str(), _path.c_str());
            return false;
        }
        tinyobj::LoadMtl(byName, materials, &text, warning, error);
        return true;
    }

private:
    const std::string& _path;
    const std::string _wholeLine;
};

/// Gathers the faces of one group and material. A vertex is a position with a normal and a texture coordinate.
class MeshBuilder {
public:
    void addFace(const tinyobj::attrib_t& lists, std::span<const tinyobj::index_t> corners) {
        std::vector<uint32_t> face;
        for (const tinyobj::index_t& corner : corners) face.push_back(findVertex(lists, corner));
        const std::vector<uint32_t> triangles = triangulate(std::move(face), _mesh.positions);
        _mesh.indices.insert(_mesh.indices.end(), triangles.begin(), triangles.end());
    }

    MeshData take() {
        if (_mesh.normals.size() != _mesh.positions.size()) _mesh.normals.clear();
        return std::move(_mesh);
    }

private:
    static const float* item(const std::vector<float>& list, int index, size_t size) {
        requireOfModel(index >= 0 && static_cast<size_t>(index) < list.size() / size,
                       "an index lies beyond the vertices");
        const float* numbers = &list[index * size];
        requireOfModel(std::all_of(numbers, numbers + size, [](float n) { return std::isfinite(n); }),
                       "a value is no number");
        return numbers;
    }

    uint32_t findVertex(const tinyobj::attrib_t& lists, const tinyobj::index_t& corner) {
        const auto [known, isNew] = _vertices.emplace(
            std::tuple(corner.vertex_index, corner.normal_index, corner.texcoord_index), _mesh.positions.size());
        if (!isNew) return known->second;
        _mesh.positions.emplace_back(item(lists.vertices, corner.vertex_index, 3));
        if (corner.normal_index != -1) _mesh.normals.emplace_back(item(lists.normals, corner.normal_index, 3));
        static constexpr float origin[2] = {};
        const float* place = corner.texcoord_index == -1 ? origin : item(lists.texcoords, corner.texcoord_index, 2);
        _mesh.texCoords.emplace_back(place[0], place[1]);
        return known->second;
    }

    MeshData _mesh;
    std::map<std::tuple<int, int, int>, uint32_t> _vertices;
};

void addMaterial(ModelFile& file, const tinyobj::material_t& source, const std::string& path) {
    MaterialData& material = file.materials.emplace_back();
    if (source.diffuse_texname.empty()) {
        material.color = {source.diffuse[0], source.diffuse[1], source.diffuse[2], 1};
        return;
    }
    PictureData picture;
    picture.filename = pathBesideModel(path, source.diffuse_texname);
    material.textures.push_back({.picture = file.addPicture(picture)});
}

/// The library's own cutting of faces into triangles would use their indices unchecked.
void addGroup(ModelFile& file, const tinyobj::attrib_t& lists, const tinyobj::shape_t& group) {
    std::map<int, MeshBuilder> byMaterial;
    std::span<const tinyobj::index_t> corners = group.mesh.indices;
    for (size_t face = 0; face < group.mesh.num_face_vertices.size(); ++face) {
        const size_t count = group.mesh.num_face_vertices[face];
        byMaterial[group.mesh.material_ids.at(face)].addFace(lists, corners.first(count));
        corners = corners.subspan(count);
    }
    // The library counts a face's corners in a byte.
    requireOfModel(corners.empty(), "a face has more than 255 corners");
    for (auto& [material, builder] : byMaterial) {
        MeshData mesh = builder.take();
        const bool hasMaterial = material >= 0 && material < std::ssize(file.materials);
        if (mesh.isSound()) file.addStillMesh(group.name, std::move(mesh), hasMaterial ? material : -1);
    }
}

}  // namespace

ModelFile readObjModel(std::string_view bytes, const std::string& path) {
    std::istringstream text{std::string(bytes)};
    MaterialsBeside materialFiles(bytes, path);
    tinyobj::attrib_t lists;
    std::vector<tinyobj::shape_t> groups;
    std::vector<tinyobj::material_t> materials;
    std::string warning, error;
    if (!tinyobj::LoadObj(&lists, &groups, &materials, &warning, &error, &text, &materialFiles, false)) {
        throw BadModelFile(error.substr(0, error.find('\n')));
    }
    ModelFile file;
    for (const tinyobj::material_t& material : materials) addMaterial(file, material, path);
    for (const tinyobj::shape_t& group : groups) addGroup(file, lists, group);
    return file;
}

}  // namespace engine
