#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "model/files/Animation3DData.h"
#include "model/files/ModelFile.h"

// The readers behind Bundle3D. `path` is the file's full path: what it names lies relative to it.

namespace engine {

/// Says why a file is refused.
struct BadModelFile : std::runtime_error {
    using runtime_error::runtime_error;
};

inline void requireOfModel(bool condition, const char* otherwise) {
    if (!condition) throw BadModelFile(otherwise);
}

/// The path of what a model file names. A backslash counts as a slash.
std::string pathBesideModel(const std::string& path, const std::string& name);

ModelFile readGltfModel(std::string_view bytes, const std::string& path);
Animation3DData readGltfAnimation(std::string_view bytes, const std::string& path, const std::string& name);
ModelFile readObjModel(std::string_view bytes, const std::string& path);

}  // namespace engine
