#pragma once

#include <string>

#include "files/CCRefObject.h"
#include "files/IniDocument.h"

namespace engine {

/// An ini file of the resource layer, with readers for single values and lists parted by commas.
/// The number readers give how many numbers they found and leave the rest of the outputs as they were.
class CCIniFile : public CCRefObject {
public:
    bool OpenFile(const std::string& path);

    std::string GetString(const std::string& section, const std::string& key, const std::string& otherwise) const;
    int GetIntPair(const std::string& section, const std::string& key, int& first, int& second) const;
    int GetFloat(const std::string& section, const std::string& key, float& value) const;
    int GetFloatPair(const std::string& section, const std::string& key, float& first, float& second) const;
    /// All outputs are set to `otherwise` first.
    int GetIntList(const std::string& section, const std::string& key, int otherwise, int* values, int count) const;
    int GetFloatList(const std::string& section, const std::string& key, float* values, int count,
                     float otherwise) const;

private:
    IniDocument _document;
};

}  // namespace engine
