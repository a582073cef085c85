#include "model/files/Bundle3D.h"

#include <algorithm>
#include <filesystem>

#include "base/log.h"
#include "files/FileUtils.h"
#include "files/lowerCase.h"
#include "files/withSlashes.h"
#include "model/files/modelReaders.h"

namespace engine {

std::string pathBesideModel(const std::string& path, const std::string& name) {
    return std::filesystem::path(path.substr(0, path.find_last_of("/\\") + 1) + withSlashes(name)).lexically_normal();
}

static bool isObj(const std::string& path) {
    return lowerCase(path).ends_with(".obj");
}

static bool isGltf(const std::string& path) {
    static constexpr const char* endings[] = {".c3b", ".c3t", ".glb", ".gltf"};
    return std::ranges::any_of(endings,
                               [name = lowerCase(path)](const char* ending) { return name.ends_with(ending); });
}

template <typename Result, typename Read>
static std::optional<Result> load(const char* what, const std::string& path, Read read) {
    try {
        requireOfModel(isGltf(path) || isObj(path), "the ending must be .c3b, .c3t, .glb, .gltf or .obj");
        const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
        const Data bytes = FileUtils::getInstance()->getDataFromFile(fullPath);
        requireOfModel(!bytes.isNull(), "the file is missing or empty");
        return read(bytes.text(), fullPath);
    } catch (const std::exception& error) {  // The libraries throw too.
        logError("ERROR: can't load the %s %s: %s", what, path.c_str(), error.what());
        return std::nullopt;
    }
}

std::optional<ModelFile> Bundle3D::loadModel(const std::string& path) {
    return load<ModelFile>("model", path, [&](std::string_view bytes, const std::string& fullPath) {
        ModelFile file = isObj(path) ? readObjModel(bytes, fullPath) : readGltfModel(bytes, fullPath);
        requireOfModel(!file.parts.empty(), "it has no triangles");
        file.finish();
        return file;
    });
}

std::optional<Animation3DData> Bundle3D::loadAnimation(const std::string& path, const std::string& name) {
    return load<Animation3DData>("animation", path, [&](std::string_view bytes, const std::string& fullPath) {
        return readGltfAnimation(bytes, fullPath, name);
    });
}

std::vector<float> Bundle3D::loadTriangleList(const std::string& path) {
    constexpr size_t shortestName = 5;
    const std::optional<ModelFile> file = path.size() < shortestName ? std::nullopt : loadModel(path);
    if (!file) return {};
    std::vector<float> list;
    for (const ModelData& part : file->parts) {
        const MeshData& mesh = file->meshes[part.mesh];
        const std::vector<Vec3> positions = file->placeAtRest(part);
        for (const uint32_t index : mesh.indices) {
            const Vec3& position = positions[index];
            const Vec2 place = mesh.texCoords.empty() ? Vec2() : mesh.texCoords[index];
            list.insert(list.end(), {position.x, position.y, position.z, place.x, place.y});
        }
    }
    return list;
}

}  // namespace engine
