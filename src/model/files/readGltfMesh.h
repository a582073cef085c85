#pragma once

#include "model/files/GltfDocument.h"

namespace engine {

/// The triangles of a primitive. Its pictures lie on it as its material says.
MeshData readGltfMesh(GltfDocument& document, const tinygltf::Primitive& primitive, bool withSkin);

/// The file gives colours as amounts of light, but pictures as the screen shows them. Here all are as on the screen.
Vec4 toScreenColor(const Vec4& light);

}  // namespace engine
