#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct BuiltInShader {
    const char* key;
    std::string vertex;
    std::string fragment;
};

/// The texts of the programs that the program cache always has.
std::vector<BuiltInShader> builtInShaders();
/// For programs that share a half with a built-in one. The key must be among them.
BuiltInShader builtInShader(std::string_view key);

}  // namespace engine
