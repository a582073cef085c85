#include "files/IniDocument.h"

#include "base/log.h"
#include "files/plainFiles.h"

namespace engine {

bool IniDocument::load(const std::string& path) {
    const auto lines = readLines(path);
    if (!lines) return false;

    std::map<std::string, std::string> repeated;
    std::map<std::string, std::string>* section = nullptr;
    for (const std::string& line : *lines) {
        if (line.empty()) continue;
        if (line[0] == '[') {
            const auto [place, isNew] = _sections.try_emplace(line.substr(1, line.find(']') - 1));
            section = isNew ? &place->second : &repeated;
            continue;
        }
        if (!section) continue;
        // Key and value are what stands between runs of "=".
        const size_t keyStart = line.find_first_not_of('=');
        const size_t keyEnd = line.find('=', keyStart);
        const size_t valueStart = line.find_first_not_of('=', keyEnd);
        if (keyStart == std::string::npos || valueStart == std::string::npos) {
            logError("ERROR:ini parse error for text:%s", line.c_str());
            continue;
        }
        const size_t valueEnd = line.find('=', valueStart);
        section->emplace(line.substr(keyStart, keyEnd - keyStart), line.substr(valueStart, valueEnd - valueStart));
    }
    return true;
}

const std::string* IniDocument::getValue(const std::string& section, const std::string& key) const {
    const auto keys = _sections.find(section);
    if (keys == _sections.end()) return nullptr;
    const auto value = keys->second.find(key);
    return value == keys->second.end() ? nullptr : &value->second;
}

}  // namespace engine
