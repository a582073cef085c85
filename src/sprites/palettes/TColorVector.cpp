#include "sprites/palettes/TColorVector.h"

#include <sstream>

namespace engine {

TColorEntries TColorVector::choose(const std::string& key) const {
    constexpr TColorEntry unchanged = {1, 0, 0, 0, 1, 0, 0, 0, 1};
    TColorEntries entries;
    std::istringstream names(key);
    for (size_t region = 0; region < groups.size(); ++region) {
        std::string name;
        std::getline(names, name, ',');
        const auto found = groups[region].find(name);
        entries[region] = found == groups[region].end() ? unchanged : found->second;
    }
    return entries;
}

}  // namespace engine
