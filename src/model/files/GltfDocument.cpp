#include "model/files/GltfDocument.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "files/FileUtils.h"

namespace engine {

static constexpr char expectedFormat[] = "glTF 2.0 is expected, binary or JSON";

// --- Before the library sees it ---

template <typename Number>
static Number numberAt(const void* bytes) {
    Number number;
    std::memcpy(&number, bytes, sizeof number);
    return number;
}

static bool isBinary(std::string_view bytes) {
    return bytes.starts_with("glTF");
}

/// The JSON of a binary file whose chunks lie within it.
static std::string_view jsonChunk(std::string_view bytes) {
    constexpr size_t fileHead = 12, chunkHead = 8;
    requireOfModel(bytes.size() >= fileHead + chunkHead && numberAt<uint32_t>(&bytes[4]) == 2, expectedFormat);
    const auto chunkAt = [&](size_t start) {
        const size_t size = numberAt<uint32_t>(&bytes[start]);
        requireOfModel(size <= bytes.size() - start - chunkHead, "it is cut short");
        return bytes.substr(start + chunkHead, size);
    };
    const std::string_view json = chunkAt(fileHead);
    const size_t next = fileHead + chunkHead + json.size();
    if (bytes.size() >= next + chunkHead) chunkAt(next);
    return json;
}

/// The library goes one call deeper for each level.
static void checkNesting(std::string_view json) {
    constexpr int deepest = 64;
    int depth = 0;
    bool inText = false;
    for (size_t i = 0; i < json.size(); ++i) {
        const char letter = json[i];
        if (letter == '"') {
            inText = !inText;
        } else if (inText) {
            i += letter == '\\';
        } else if (letter == '[' || letter == '{') {
            requireOfModel(++depth <= deepest, "its JSON is nested too deeply");
        } else if (letter == ']' || letter == '}') {
            --depth;
        }
    }
}

// --- What the library calls ---

static tinygltf::FsCallbacks filesBeside(std::string& path) {
    return {
        .FileExists = [](const std::string&, void*) { return true; },  // Reading tells.
        .ExpandFilePath = [](const std::string& name, void*) { return name; },
        .ReadWholeFile =
            [](std::vector<unsigned char>* bytes, std::string*, const std::string& name, void* modelPath) {
                const std::string file = pathBesideModel(*static_cast<std::string*>(modelPath), name);
                const Data data = FileUtils::getInstance()->getDataFromFile(file);
                bytes->assign(data.getBytes(), data.getBytes() + data.getSize());
                return !data.isNull();
            },
        .WriteWholeFile = nullptr,
        .user_data = &path,
    };
}

/// Keeps the bytes of a picture that is written into the JSON. Those of a buffer view come unchecked, and are left.
static bool keepPicture(tinygltf::Image* image, int, std::string*, std::string*, int, int, const unsigned char* bytes,
                        int size, void*) {
    if (image->bufferView == -1 && image->uri.empty()) image->image.assign(bytes, bytes + size);
    return true;
}

static std::string unknownOf(const std::vector<std::string>& extensions) {
    std::string list;
    for (const std::string& name : extensions) {
        if (name != GltfDocument::TEXTURE_TRANSFORM) list += (list.empty() ? "" : ", ") + name;
    }
    return list;
}

GltfDocument::GltfDocument(std::string_view bytes, const std::string& path) {
    requireOfModel(bytes.size() <= std::numeric_limits<int>::max(), "it is too large");
    checkNesting(isBinary(bytes) ? jsonChunk(bytes) : bytes);

    std::string modelPath = path, error, warning;
    tinygltf::TinyGLTF loader;
    loader.SetFsCallbacks(filesBeside(modelPath));
    loader.SetImageLoader(keepPicture, nullptr);
    const auto* start = reinterpret_cast<const unsigned char*>(bytes.data());
    const auto size = static_cast<unsigned>(bytes.size());
    const bool parsed = isBinary(bytes) ? loader.LoadBinaryFromMemory(&_model, &error, &warning, start, size)
                                        : loader.LoadASCIIFromString(&_model, &error, &warning, bytes.data(), size, "");
    // First, since the library may fail over what such an extension changes.
    const std::string missing = unknownOf(_model.extensionsRequired);
    if (!missing.empty()) throw BadModelFile("it needs the extension " + missing);
    if (!parsed) throw BadModelFile(std::string(expectedFormat) + " (" + error.substr(0, error.find('\n')) + ")");
    requireOfModel(_model.asset.version.starts_with("2."), expectedFormat);
}

std::string GltfDocument::getIgnoredExtensions() const {
    return unknownOf(_model.extensionsUsed);
}

std::string GltfDocument::getNodeName(int index) const {
    const std::string& name = at(_model.nodes, index).name;
    return name.empty() ? "node" + std::to_string(index) : name;
}

void GltfDocument::spend(size_t items) {
    requireOfModel(items <= _budget, "it is too large");
    _budget -= items;
}

void GltfDocument::readNumbers(const std::vector<double>& given, std::span<float> numbers) {
    requireOfModel(given.empty() || given.size() == numbers.size(), "a list has the wrong length");
    std::ranges::transform(given, numbers.begin(), [](double number) {
        requireOfModel(std::abs(number) <= 1e30, "a value is no number");
        return static_cast<float>(number);
    });
}

// --- Accessors ---

std::span<const unsigned char> GltfDocument::getBufferView(int index) const {
    const tinygltf::BufferView& view = at(_model.bufferViews, index);
    const std::span<const unsigned char> buffer = at(_model.buffers, view.buffer).data;
    requireOfModel(view.byteOffset <= buffer.size() && view.byteLength <= buffer.size() - view.byteOffset,
                   "a buffer view lies outside its buffer");
    return buffer.subspan(view.byteOffset, view.byteLength);
}

namespace {

struct ComponentType {
    int code;
    size_t size;
    double (*read)(const void* bytes);
    double one;  // What stands for 1 in a normalised accessor.
};

template <typename Number>
constexpr ComponentType componentType(int code) {
    return {code, sizeof(Number), [](const void* bytes) -> double { return numberAt<Number>(bytes); },
            std::is_integral_v<Number> ? static_cast<double>(std::numeric_limits<Number>::max()) : 1};
}

constexpr ComponentType componentTypes[] = {
    componentType<int8_t>(TINYGLTF_COMPONENT_TYPE_BYTE),
    componentType<uint8_t>(TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE),
    componentType<int16_t>(TINYGLTF_COMPONENT_TYPE_SHORT),
    componentType<uint16_t>(TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT),
    componentType<uint32_t>(TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT),
    componentType<float>(TINYGLTF_COMPONENT_TYPE_FLOAT),
};

}  // namespace

template <typename Start, typename Take>
void GltfDocument::read(int index, int fewest, int most, Start start, Take take) {
    const tinygltf::Accessor& accessor = at(_model.accessors, index);
    requireOfModel(!accessor.sparse.isSparse, "it has sparse accessors");
    const int components = tinygltf::GetNumComponentsInType(accessor.type);
    const auto type = std::ranges::find(componentTypes, accessor.componentType, &ComponentType::code);
    requireOfModel(type != std::end(componentTypes) && components >= fewest && components <= most,
                   "an accessor has the wrong type");
    spend(accessor.count);

    const std::span<const unsigned char> view = getBufferView(accessor.bufferView);
    const size_t itemSize = type->size * components;
    const size_t stride = std::max(_model.bufferViews[accessor.bufferView].byteStride, itemSize);
    const bool fits = accessor.count > 0 && accessor.byteOffset <= view.size() &&
                      (accessor.count - 1) * stride + itemSize <= view.size() - accessor.byteOffset;
    requireOfModel(fits, "an accessor lies outside its buffer view");

    start(accessor.count);
    for (size_t item = 0; item < accessor.count; ++item) {
        for (int component = 0; component < components; ++component) {
            const double value = type->read(&view[accessor.byteOffset + item * stride + component * type->size]);
            requireOfModel(std::isfinite(value), "a value is no number");
            take(item, component, accessor.normalized ? std::max(value / type->one, -1.0) : value);
        }
    }
}

std::vector<Vec4> GltfDocument::readVectors(int accessor, int fewest, int most) {
    static constexpr float Vec4::*parts[] = {&Vec4::x, &Vec4::y, &Vec4::z, &Vec4::w};
    std::vector<Vec4> vectors;
    read(
        accessor, fewest, most, [&](size_t count) { vectors.assign(count, Vec4::UNIT_W); },
        [&](size_t item, int component, double value) { vectors[item].*parts[component] = static_cast<float>(value); });
    return vectors;
}

std::vector<Mat4> GltfDocument::readMatrices(int accessor) {
    std::vector<Mat4> matrices;
    read(
        accessor, 16, 16, [&](size_t count) { matrices.resize(count); },
        [&](size_t item, int component, double value) { matrices[item].m[component] = static_cast<float>(value); });
    return matrices;
}

std::vector<uint32_t> GltfDocument::readIndices(int accessor) {
    std::vector<uint32_t> indices;
    read(
        accessor, 1, 1, [&](size_t count) { indices.resize(count); },
        [&](size_t item, int, double value) {
            requireOfModel(value >= 0 && value <= UINT32_MAX, "an index lies beyond the vertices");
            indices[item] = static_cast<uint32_t>(value);
        });
    return indices;
}

}  // namespace engine
