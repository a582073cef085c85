#pragma once

#include <string>
#include <vector>

/// A binary list of objects that lie one after the other, with places of two bytes and references of one.
inline std::string binaryPlist(const std::vector<std::string>& objects) {
    std::string bytes = "bplist00", places;
    for (const std::string& object : objects) {
        places += {static_cast<char>(bytes.size() >> 8), static_cast<char>(bytes.size())};
        bytes += object;
    }
    std::string trailer(32, 0);
    trailer[6] = 2;
    trailer[7] = 1;
    trailer[15] = static_cast<char>(objects.size());
    trailer[30] = static_cast<char>(bytes.size() >> 8);
    trailer[31] = static_cast<char>(bytes.size());
    return bytes + places + trailer;
}
