#pragma once

#include <string>
#include <vector>

/// Writes one character as the three kinds of glTF that modelling tools export, and gives their paths: all in a ".glb",
/// a ".gltf" with its files, and a ".gltf" with all in it.
///
/// It faces +z and stands in a square of 60 around the origin. Its picture has a colour for each part: green trousers,
/// a red shirt with an arm at the right, a yellow head. In the action "raise" the arm comes up from hanging to level in
/// a second; in "step", its second one, it all moves by 10 to the right.
std::vector<std::string> writeCharacter(const std::string& folder);
