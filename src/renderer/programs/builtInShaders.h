#pragma once

#include <string>
#include <vector>

namespace engine {

struct BuiltInShader {
    const char* key;
    std::string vertex;
    std::string fragment;
};

/// The texts of the programs that the program cache always has.
std::vector<BuiltInShader> builtInShaders();

}  // namespace engine
