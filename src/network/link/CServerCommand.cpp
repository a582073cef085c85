#include "network/link/CServerCommand.h"

#include <algorithm>

#include "base/ByteReader.h"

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
    uint64_t bytes = 0;
    ReadData(width).copy(reinterpret_cast<char*>(&bytes), sizeof(bytes));
    return ByteReader(&bytes, sizeof(bytes)).readBigEndian<uint64_t>() >> 8 * (sizeof(bytes) - width);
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
