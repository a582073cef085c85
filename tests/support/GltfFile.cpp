#include "support/GltfFile.h"

#include <map>

using std::to_string;

std::string GltfFile::bytes(const std::string& content) {
    _views += std::string(_viewCount ? "," : "") + R"({"buffer":0,"byteOffset":)" + to_string(_buffer.size()) +
              R"(,"byteLength":)" + to_string(content.size()) + "}";
    _buffer += content + std::string(-content.size() % 4, '\0');
    return to_string(_viewCount++);
}

std::string GltfFile::accessor(const std::string& type, int componentType, const void* numbers, size_t count,
                               size_t size) {
    const std::map<std::string, size_t> components{{"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}};
    const std::string view = bytes({static_cast<const char*>(numbers), count * size});
    _accessors += std::string(_accessorCount ? "," : "") + R"({"bufferView":)" + view + R"(,"componentType":)" +
                  to_string(componentType) + R"(,"count":)" + to_string(count / components.at(type)) + R"(,"type":")" +
                  type + "\"}";
    return to_string(_accessorCount++);
}

std::string GltfFile::floats(const std::string& type, const std::vector<float>& numbers) {
    return accessor(type, 5126, numbers.data(), numbers.size(), sizeof(float));
}

std::string GltfFile::shorts(const std::string& type, const std::vector<uint16_t>& numbers) {
    return accessor(type, 5123, numbers.data(), numbers.size(), sizeof(uint16_t));
}

std::string GltfFile::square(float side) {
    const float h = side / 2;
    std::string text = R"("POSITION":)" + floats("VEC3", {-h, -h, 0, h, -h, 0, -h, h, 0, h, h, 0});
    text += R"(,"NORMAL":)" + floats("VEC3", {0, 0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1});
    return text + R"(,"TEXCOORD_0":)" + floats("VEC2", {0, 1, 1, 1, 0, 0, 1, 0});
}

std::string GltfFile::json(const std::string& members, const std::string& bufferFile) const {
    const std::string uri = bufferFile.empty() ? "" : R"("uri":")" + bufferFile + "\",";
    return R"({"asset":{"version":"2.0"},"buffers":[{)" + uri + R"("byteLength":)" + to_string(_buffer.size()) +
           R"(}],"bufferViews":[)" + _views + R"(],"accessors":[)" + _accessors + "]," + members + "}";
}

std::string GltfFile::binary(const std::string& members) const {
    const auto number = [](size_t value) {
        const auto small = static_cast<uint32_t>(value);
        return std::string(reinterpret_cast<const char*>(&small), sizeof small);
    };
    std::string text = json(members, "");
    text += std::string(-text.size() % 4, ' ');
    const std::string chunks = number(text.size()) + "JSON" + text + number(_buffer.size()) + "BIN" + '\0' + _buffer;
    return "glTF" + number(2) + number(12 + chunks.size()) + chunks;
}

std::string GltfFile::arm(const std::string& firstAnimation, const std::string& meshName) {
    GltfFile file;
    std::string attributes = file.square(4);
    attributes += R"(,"JOINTS_0":)" + file.shorts("VEC4", {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0});
    attributes += R"(,"WEIGHTS_0":)" + file.floats("VEC4", {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0});
    const auto animation = [&](const std::string& name, const std::string& target, float duration,
                               const std::string& values) {
        return R"({"name":")" + name + R"(","channels":[{"sampler":0,"target":)" + target +
               R"(}],"samplers":[{"input":)" + file.floats("SCALAR", {0, duration}) + R"(,"output":)" + values + "}]}";
    };
    const std::string turn = animation("turn", R"({"node":0,"path":"rotation"})", 2,
                                       file.floats("VEC4", {0, 0, 0, 1, 0, 0, 0.70710678f, 0.70710678f}));
    const std::string lift =
        animation("lift", R"({"node":1,"path":"translation"})", 1, file.floats("VEC3", {10, 0, 0, 10, 10, 0}));
    return file.binary(R"("nodes":[{"name":"upper","children":[1]},{"name":"hand","translation":[10,0,0]},{"name":")" +
                       meshName + R"(","mesh":0,"skin":0}],"scenes":[{"nodes":[0,2]}],"skins":[{"joints":[0,1]}],)" +
                       R"("meshes":[{"primitives":[{"mode":5,"attributes":{)" + attributes + R"(}}]}],"animations":[)" +
                       (firstAnimation == "turn" ? turn + "," + lift : lift + "," + turn) + "]");
}
