#pragma once

#include <tiny_gltf.h>

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "math/Vec4.h"
#include "model/files/modelReaders.h"

namespace engine {

/// A parsed glTF file, and the checks that the library leaves out. Whatever is wrong throws BadModelFile.
class GltfDocument {
public:
    /// The one extension that is read.
    static constexpr char TEXTURE_TRANSFORM[] = "KHR_texture_transform";

    GltfDocument(std::string_view bytes, const std::string& path);

    const tinygltf::Model* operator->() const { return &_model; }

    /// Follows a reference.
    template <typename Item>
    static const Item& at(const std::vector<Item>& list, int index) {
        requireOfModel(index >= 0 && index < std::ssize(list), "a reference leads nowhere");
        return list[index];
    }
    /// Those that the file merely uses and nobody here reads, as a list for people.
    std::string getIgnoredExtensions() const;
    /// An unnamed one is "node" and its index.
    std::string getNodeName(int index) const;
    std::span<const unsigned char> getBufferView(int index) const;

    // The items of an accessor.
    /// Each with `fewest` to `most` components. A fourth that is missing is 1.
    std::vector<Vec4> readVectors(int accessor, int fewest, int most);
    std::vector<Mat4> readMatrices(int accessor);
    std::vector<uint32_t> readIndices(int accessor);

    /// A list of the JSON itself. Leaves `numbers` alone when the file gives none.
    static void readNumbers(const std::vector<double>& given, std::span<float> numbers);

    /// Counts work towards a limit: by naming the same data over and over, a small file could ask for any amount.
    void spend(size_t items);

private:
    /// Calls take(item, component, value) for every number of the accessor, after start(items).
    template <typename Start, typename Take>
    void read(int index, int fewest, int most, Start start, Take take);

    tinygltf::Model _model;
    size_t _budget = size_t(1) << 25;
};

}  // namespace engine
