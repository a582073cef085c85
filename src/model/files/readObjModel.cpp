#include <tiny_obj_loader.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <set>
#include <span>
#include <sstream>
#include <tuple>

#include "base/log.h"
#include "files/FileUtils.h"
#include "files/trimmed.h"
#include "model/files/modelReaders.h"
#include "model/files/triangulate.h"
#include "renderer/image/Image.h"

namespace engine {

namespace {

/// The library ends a name at its first blank, and drops backslashes. So both are exchanged while it reads the lines
/// that name a material or a file of them: modelling tools write one name as it is.
constexpr char hiddenBlank = '\x1f';

std::string withHiddenBlanks(std::string name) {
    std::ranges::replace(name, ' ', hiddenBlank);
    std::ranges::replace(name, '\\', '/');
    return name;
}

std::string withBlanks(std::string name) {
    std::ranges::replace(name, hiddenBlank, ' ');
    return name;
}

void hideBlanksInNames(std::string& text) {
    for (const std::string_view keyword : {"usemtl ", "mtllib "}) {
        for (size_t at = text.find(keyword); at != text.npos; at = text.find(keyword, at)) {
            const bool startsLine = at == 0 || std::isspace(static_cast<unsigned char>(text[at - 1]));
            at += keyword.size();
            if (!startsLine) continue;
            const std::string_view line(text.data() + at, std::min(text.find_first_of("\r\n", at), text.size()) - at);
            const std::string_view name = trimmed(line);
            text.replace(name.data() - text.data(), name.size(), withHiddenBlanks(std::string(name)));
        }
    }
}

class MaterialsBeside : public tinyobj::MaterialReader {
public:
    explicit MaterialsBeside(const std::string& path) : _path(path) {}

    /// A line names one file, which may have blanks in its name, or several to choose from.
    bool operator()(const std::string& line, std::vector<tinyobj::material_t>* materials,
                    std::map<std::string, int>* byName, std::string* warning, std::string* error) override {
        const std::string names = withBlanks(line);
        std::istringstream eachName(names), text(read(names));
        for (std::string name; text.view().empty() && eachName >> name;) text.str(read(name));
        if (text.view().empty()) {
            logError("ERROR: the materials %s of %s are missing", names.c_str(), _path.c_str());
            return false;
        }
        tinyobj::LoadMtl(byName, materials, &text, warning, error);
        for (const auto& [name, material] : std::map(*byName)) byName->emplace(withHiddenBlanks(name), material);
        return true;
    }

private:
    std::string read(const std::string& name) const {
        FileUtils* files = FileUtils::getInstance();
        const std::string file = pathBesideModel(_path, name);
        return files->isFileExist(file) ? files->getStringFromFile(file) : std::string();
    }

    const std::string& _path;
};

/// Each once: a file may ask for a missing material at every face.
void logWarnings(const std::string& warnings, const std::string& path) {
    std::set<std::string> logged;
    std::istringstream lines(withBlanks(warnings));
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || !logged.insert(line).second) continue;
        logError("WARNING: %s: %s", path.c_str(), line.c_str());
    }
}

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

/// The picture may have been scaled and moved in the modelling tool.
void movePicture(MeshData& mesh, const tinyobj::texture_option_t& options) {
    const float *scale = options.scale, *offset = options.origin_offset;
    for (Vec2& place : mesh.texCoords) place = {place.x * scale[0] + offset[0], place.y * scale[1] + offset[1]};
}

/// The library's own cutting of faces into triangles would use their indices unchecked.
void addGroup(ModelFile& file, const tinyobj::attrib_t& lists, const std::vector<tinyobj::material_t>& materials,
              const tinyobj::shape_t& group) {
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
        if (!mesh.isSound()) continue;
        const bool hasMaterial = material >= 0 && material < std::ssize(materials);
        if (hasMaterial) movePicture(mesh, materials[material].diffuse_texopt);
        file.addStillMesh(group.name, std::move(mesh), hasMaterial ? material : -1);
    }
}

}  // namespace

ModelFile readObjModel(std::string_view bytes, const std::string& path) {
    std::string readable(bytes);
    hideBlanksInNames(readable);
    std::istringstream text(std::move(readable));
    MaterialsBeside materialFiles(path);
    tinyobj::attrib_t lists;
    std::vector<tinyobj::shape_t> groups;
    std::vector<tinyobj::material_t> materials;
    std::string warning, error;
    if (!tinyobj::LoadObj(&lists, &groups, &materials, &warning, &error, &text, &materialFiles, false)) {
        throw BadModelFile(error.substr(0, error.find('\n')));
    }
    logWarnings(warning, path);
    ModelFile file;
    for (const tinyobj::material_t& material : materials) addMaterial(file, material, path);
    for (const tinyobj::shape_t& group : groups) addGroup(file, lists, materials, group);
    return file;
}

}  // namespace engine
