#include "files/IniDocument.h"

#include "base/log.h"
#include "files/plainFiles.h"

namespace engine {

/// Hands each line to `addLine` with its section. Of two sections of one name the first stays.
template <typename Section, typename AddLine>
static bool readSections(const std::string& path, std::map<std::string, Section>& sections, AddLine addLine) {
    const auto lines = readLines(path);
    if (!lines) return false;

    Section repeated;
    Section* section = nullptr;
    for (const std::string& line : *lines) {
        if (line.empty()) continue;
        if (line[0] == '[') {
            const auto [place, isNew] = sections.try_emplace(line.substr(1, line.find(']') - 1));
            section = isNew ? &place->second : &repeated;
        } else if (section) {
            addLine(*section, line);
        }
    }
    return true;
}

/// Key and value are what stands between runs of "=".
static void addSetting(std::map<std::string, std::string>& section, const std::string& line) {
    const size_t keyStart = line.find_first_not_of('=');
    const size_t keyEnd = line.find('=', keyStart);
    const size_t valueStart = line.find_first_not_of('=', keyEnd);
    if (keyStart == std::string::npos || valueStart == std::string::npos) {
        return logError("ERROR:ini parse error for text:%s", line.c_str());
    }
    const size_t valueEnd = line.find('=', valueStart);
    section.emplace(line.substr(keyStart, keyEnd - keyStart), line.substr(valueStart, valueEnd - valueStart));
}

bool IniDocument::load(const std::string& path) {
    return readSections(path, _sections, addSetting);
}

bool IniDocument::loadRawSections(const std::string& path) {
    clearRawSections();
    return readSections(path, _rawSections, [](auto& section, const std::string& line) { section.push_back(line); });
}

const std::vector<std::string>* IniDocument::getRawSection(const std::string& section) const {
    const auto lines = _rawSections.find(section);
    return lines == _rawSections.end() ? nullptr : &lines->second;
}

const std::string* IniDocument::getValue(const std::string& section, const std::string& key) const {
    const auto keys = _sections.find(section);
    if (keys == _sections.end()) return nullptr;
    const auto value = keys->second.find(key);
    return value == keys->second.end() ? nullptr : &value->second;
}

std::map<std::string, std::string> IniDocument::getSection(const std::string& section) const {
    const auto keys = _sections.find(section);
    return keys == _sections.end() ? std::map<std::string, std::string>() : keys->second;
}

}  // namespace engine
