#pragma once

#include "particle3d/script/PSMaterial.h"

namespace engine {

class PSAbstractNode;

/// Makes a material of a "material" block. All its techniques, passes and texture units write into the one material.
struct PSMaterialTranslator {
    static PSMaterial translate(const PSAbstractNode& block, const std::string& file);
};

}  // namespace engine
