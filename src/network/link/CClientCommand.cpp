#include "network/link/CClientCommand.h"

#include <algorithm>
#include <bit>

#include "base/appendBigEndian.h"
#include "base/log.h"
#include "network/link/CServerCommand.h"

namespace engine {

void CClientCommand::reset(uint16_t id, size_t headerSize) {
    _buffer.assign(headerSize, '\0');
    _headerSize = headerSize;
    _builtSize = 0;
    _id = id;
}

void CClientCommand::Append(std::string_view bytes, size_t count) {
    if (_headerSize == 0) return;
    bytes = bytes.substr(0, count);
    _buffer.append(bytes).append(std::min(count - bytes.size(), longestFrame), '\0');
}

void CClientCommand::appendLittleEndian(uint32_t value, size_t count) {
    static_assert(std::endian::native == std::endian::little);
    Append({reinterpret_cast<const char*>(&value), sizeof(value)}, count);
}

void CClientCommand::appendBigEndian(uint64_t value, size_t width) {
    if (_headerSize > 0 && isIntegerWidth(width)) engine::appendBigEndian(_buffer, value, width);
}

void CClientCommand::appendCounted(std::string_view bytes, size_t count) {
    appendBigEndian(count, 2);
    Append(bytes, count);
}

void CClientCommand::cutPayload(size_t longest, int limitInLog) {
    if (payload().size() <= longest) return;
    _buffer.resize(_headerSize + longest);
    log("[W] ERROR !!!Packet for sent has exceed %d byptes! you should know that!!!", limitInLog);
}

std::string_view CClientCommand::BuildSmall() {
    if (!needsBuilding()) return built();
    _buffer += '\0';
    cutPayload(250, 250);
    _buffer[0] = static_cast<char>(_id);
    _buffer[1] = static_cast<char>(payload().size());
    _builtSize = _buffer.size();
    return built();
}

std::string_view CClientCommand::BuildLarge() {
    if (!needsBuilding()) return built();
    cutPayload(65530, 65535);
    _builtSize = _buffer.size();
    std::string header;
    engine::appendBigEndian(header, _builtSize, 2);
    engine::appendBigEndian(header, _id, 2);
    _buffer.replace(0, largeHeader, header);
    return built();
}

std::string CClientCommand::asFrameBody() const {
    return _headerSize == 0 ? "" : std::string(1, static_cast<char>(_id)).append(payload());
}

}  // namespace engine
