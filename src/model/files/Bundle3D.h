#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/files/Animation3DData.h"
#include "model/files/ModelFile.h"

/// Reads model files: glTF 2.0 under the endings ".c3b", ".c3t", ".glb" and ".gltf", and ".obj". What can't be used is
/// refused with a log line. For any thread.
namespace engine::Bundle3D {

std::optional<ModelFile> loadModel(const std::string& path);
/// The empty name means the file's first animation.
std::optional<Animation3DData> loadAnimation(const std::string& path, const std::string& name);
/// x, y, z at rest and u, v for every corner of every triangle; empty when the file can't be loaded.
std::vector<float> loadTriangleList(const std::string& path);

}  // namespace engine::Bundle3D
