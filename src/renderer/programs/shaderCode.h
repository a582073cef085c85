#pragma once

#include <string>

namespace engine {

/// Puts code right before the first place where the marker stands. Without one the text stays as it is.
void InsertShaderCode(std::string& text, const std::string& code, const std::string& marker);

/// Writes the code of every light into the two texts of a lit program. The counts of directional, point and spot lights
/// take a byte each, from the lowest on. The very first light gives a white highlight where USE_SPECULAR is defined.
///
/// The texts mark the places by anchors, lines such as "#ifdef DIR_LIGHT_0_END" with an "#endif" right after: in the
/// fragment text DIR_, PT_ and SPOT_ with LIGHT_0_END and LIGHT_N_END, in the vertex text PT_ and SPOT_LIGHT_N_END.
/// The code reads the vec3 `normal`, adds to the vec4 `combinedColor` and calls
/// vec3 computeLighting(vec3 normal, vec3 toLight, vec3 color, float attenuation); in the vertex text it reads the
/// vec3 `ePosition`.
void generateLightCode(unsigned lightCounts, std::string& vertexText, std::string& fragmentText);

}  // namespace engine
