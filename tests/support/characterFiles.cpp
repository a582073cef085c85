#include "support/characterFiles.h"

#include "base/base64.h"
#include "support/GltfFile.h"
#include "support/Picture.h"
#include "support/files.h"

namespace {

struct Part {
    float left, bottom, right, top;
    int color;  // In the picture.
    uint16_t bone;
};

constexpr Part parts[] = {
    {-8, -30, 8, -5, 0, 0},
    {-10, -5, 10, 15, 1, 0},
    {-6, 16, 6, 28, 2, 0},
    {11, -10, 16, 14, 1, 1},
};

std::string mesh(GltfFile& file) {
    std::vector<float> positions, normals, coords, weights;
    std::vector<uint16_t> joints, indices;
    for (const Part& part : parts) {
        const auto first = static_cast<uint16_t>(positions.size() / 3);
        for (const int corner : {0, 1, 2, 3}) {
            const bool right = corner & 1, top = corner & 2;
            positions.insert(positions.end(), {right ? part.right : part.left, top ? part.top : part.bottom, 0});
            normals.insert(normals.end(), {0, 0, 1});
            coords.insert(coords.end(),
                          {(static_cast<float>(part.color) + (right ? 0.7f : 0.3f)) / 3, top ? 0.3f : 0.7f});
            joints.insert(joints.end(), {part.bone, 0, 0, 0});
            weights.insert(weights.end(), {1, 0, 0, 0});
        }
        for (const int corner : {0, 1, 2, 2, 1, 3}) indices.push_back(static_cast<uint16_t>(first + corner));
    }
    return R"("meshes":[{"primitives":[{"material":0,"attributes":{"POSITION":)" + file.floats("VEC3", positions) +
           R"(,"NORMAL":)" + file.floats("VEC3", normals) + R"(,"TEXCOORD_0":)" + file.floats("VEC2", coords) +
           R"(,"WEIGHTS_0":)" + file.floats("VEC4", weights) + R"(,"JOINTS_0":)" + file.shorts("VEC4", joints) +
           R"(},"indices":)" + file.shorts("SCALAR", indices) + "}]}]";
}

std::string action(GltfFile& file, const std::string& name, const std::string& target, const std::string& values) {
    return R"({"name":")" + name + R"(","channels":[{"sampler":0,"target":)" + target + R"(}],"samplers":[{"input":)" +
           file.floats("SCALAR", {0, 1}) + R"(,"output":)" + values + "}]}";
}

std::string dataUri(const std::string& type, const std::string& bytes) {
    char* text = nullptr;
    const int64_t length =
        engine::base64Encode(reinterpret_cast<const unsigned char*>(bytes.data()), std::ssize(bytes), &text);
    const std::string uri = "data:" + type + ";base64," + std::string(text, length);
    free(text);
    return uri;
}

}  // namespace

std::vector<std::string> writeCharacter(const std::string& folder) {
    GltfFile file;
    Picture fields{24, 1, {}};
    for (const uint32_t color : {0x208040, 0xC03020, 0xF0D060}) fields.pixels.insert(fields.pixels.end(), 8, color);
    const std::string picture = fields.png();
    const std::string embedded = file.bytes(picture);
    // The arm hangs from the shoulder at (11, 12).
    const std::string bindPoses = file.floats("MAT4", {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0,   0,   0, 1,  //
                                                       1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -11, -12, 0, 1});
    const std::string members =
        mesh(file) + R"(,"nodes":[{"name":"body","children":[1]},{"name":"arm","translation":[11,12,0]},)" +
        R"({"name":"clothes","mesh":0,"skin":0}],"scenes":[{"nodes":[0,2]}],"skins":[{"joints":[0,1],)" +
        R"("inverseBindMatrices":)" + bindPoses + R"(}],"animations":[)" +
        action(file, "raise", R"({"node":1,"path":"rotation"})",
               file.floats("VEC4", {0, 0, 0, 1, 0, 0, 0.70710678f, 0.70710678f})) +
        "," + action(file, "step", R"({"node":0,"path":"translation"})", file.floats("VEC3", {0, 0, 0, 10, 0, 0})) +
        R"(],"materials":[{"name":"Skin One","pbrMetallicRoughness":{"baseColorTexture":{"index":0}}}],)" +
        R"("samplers":[{"magFilter":9729,"minFilter":9987}],"textures":[{"sampler":0,"source":0}],"images":[{)";
    const auto withPicture = [&](const std::string& place) {
        return members + R"("mimeType":"image/png",)" + place + "}]";
    };

    writeFile(folder + "character.bin", file.buffer());
    writeFile(folder + "my skin.png", picture);
    writeFile(folder + "character.glb", file.binary(withPicture(R"("bufferView":)" + embedded)));
    writeFile(folder + "files.gltf", file.json(withPicture(R"("uri":"my%20skin.png")"), "character.bin"));
    writeFile(folder + "embedded.gltf", file.json(withPicture(R"("uri":")" + dataUri("image/png", picture) + "\""),
                                                  dataUri("application/octet-stream", file.buffer())));
    return {folder + "character.glb", folder + "files.gltf", folder + "embedded.gltf"};
}
