#pragma once

#include <map>
#include <string>
#include <vector>

namespace engine {

/// The sections of an ini file, each with its keys and values exactly as they stand in the file.
class IniDocument {
public:
    /// Adds the file's sections to those held; the first of a name, section or key, stays. False when it can't be read.
    bool load(const std::string& path);
    /// Null when the section or the key is absent; valid until the document is cleared.
    const std::string* getValue(const std::string& section, const std::string& key) const;
    /// Empty when it is absent.
    std::map<std::string, std::string> getSection(const std::string& section) const;
    void clear() { _sections.clear(); }

    /// For files whose sections hold plain lines. Replaces the raw sections held; false when the file can't be read.
    bool loadRawSections(const std::string& path);
    /// The section's lines, without the empty ones; null when it is absent.
    const std::vector<std::string>* getRawSection(const std::string& section) const;
    void clearRawSections() { _rawSections.clear(); }

private:
    std::map<std::string, std::map<std::string, std::string>> _sections;
    std::map<std::string, std::vector<std::string>> _rawSections;
};

}  // namespace engine
