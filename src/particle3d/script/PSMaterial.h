#pragma once

#include <string>

#include "math/BlendFunc.h"
#include "math/Vec4.h"

namespace engine {

/// What a material script says under one name. Renderers use its texture, its blending and its depth flags.
struct PSMaterial {
    std::string fileName;
    std::string name;
    bool isEnabledLight = true;
    Vec4 ambientColor = Vec4::ONE;
    Vec4 diffuseColor = Vec4::ONE;
    Vec4 specularColor;
    Vec4 emissiveColor;
    float shininess = 0;
    BlendFunc blendFunc = BlendFunc::DISABLE;
    bool depthTest = true;
    bool depthWrite = true;
    std::string textureFile;
    unsigned wrapMode = 0x812F;  // GL_CLAMP_TO_EDGE
};

}  // namespace engine
