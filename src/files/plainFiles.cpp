#include "files/plainFiles.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string_view>

#include "files/withoutByteOrderMark.h"

namespace engine {

std::optional<std::string> readPlainFile(const std::string& path) {
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(path, error);
    if (error) return std::nullopt;
    std::string bytes(size, '\0');
    std::ifstream file(path, std::ios::binary);
    if (!file.read(bytes.data(), std::ssize(bytes))) return std::nullopt;
    return bytes;
}

std::optional<std::vector<std::string>> readLines(const std::string& path) {
    const std::optional<std::string> text = readPlainFile(path);
    if (!text) return std::nullopt;
    std::string_view rest = withoutByteOrderMark(*text);
    std::vector<std::string> lines;
    while (!rest.empty()) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        lines.emplace_back(line.substr(0, line.find('\r')));
        rest.remove_prefix(std::min(rest.size(), line.size() + 1));
    }
    return lines;
}

}  // namespace engine
