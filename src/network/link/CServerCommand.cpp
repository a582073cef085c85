#include "network/link/CServerCommand.h"

#include <algorithm>

namespace engine {

std::string_view CServerCommand::ReadData(size_t count) {
    const std::string_view bytes = body().substr(_position, count);
    _position += bytes.size();
    return bytes;
}

int CServerCommand::ReadBits(int offset, int count) {
    if (offset < 0 || offset > 7 || count <= 0 || count > 8 - offset || isAtEnd()) return 0;
    const int byte = static_cast<uint8_t>(_body[_position]);
    const int bitsBehind = 8 - offset - count;
    if (bitsBehind == 0) ++_position;
    return byte >> bitsBehind & ((1 << count) - 1);
}

uint64_t CServerCommand::readLittleEndian(size_t count) {
    uint64_t value = 0;
    ReadData(count).copy(reinterpret_cast<char*>(&value), sizeof(value));
    return value;
}

uint64_t CServerCommand::readBigEndian(size_t width) {
    const std::string_view bytes = ReadData(width);
    uint64_t value = 0;
    for (size_t i = 0; i < width; ++i) value = value << 8 | (i < bytes.size() ? static_cast<uint8_t>(bytes[i]) : 0);
    return value;
}

std::string_view CServerCommand::readText(size_t count) {
    const std::string_view field = count ? ReadData(count) : ReadRest();
    return field.substr(0, field.find('\0'));
}

std::string CServerCommand::readPadded(size_t count) {
    std::string field(count ? ReadData(count) : ReadRest());
    // Scripts take such counts from the peer, who must not get gigabytes filled for four bytes.
    field.resize(std::max(field.size(), std::min(count, longestFrame)));
    return field;
}

}  // namespace engine
