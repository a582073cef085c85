#pragma once

#include <string>

#include "files/packing.h"

/// The text as `mode` packs it.
inline std::string packed(const std::string& text, uint8_t mode) {
    std::string result(text.size() + text.size() / 8 + 4096, 0);
    size_t length = result.size();
    if (!engine::CCf_Encode(text.data(), text.size(), result.data(), &length, 5, mode)) return "can't be packed";
    return result.substr(0, length);
}

/// A whole enciphered file.
inline std::string enciphered(const std::string& text, uint8_t mode) {
    const std::string content = packed(text, mode);
    const auto number = [](uint32_t value) { return std::string(reinterpret_cast<const char*>(&value), 4); };
    return std::string("QZ\0", 3) + static_cast<char>(mode) + number(text.size()) + number(content.size()) + content;
}
