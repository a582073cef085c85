#include "network/link/ImFrameReader.h"

#include "base/ByteReader.h"

namespace engine {

ImFrameReader::Outcome ImFrameReader::read(ByteRing& received, CServerCommand& command) {
    constexpr size_t field = sizeof(uint16_t);
    if (!_total) {
        if (received.size() < field) return Outcome::INCOMPLETE;
        _total = ByteReader(take(received, field)).readBigEndian<uint16_t>();
    }
    if (*_total < 2 * field) return Outcome::BAD_LENGTH;
    if (received.size() < *_total - field) return Outcome::INCOMPLETE;

    const std::string_view body = take(received, *_total - field);
    _total.reset();
    command.assign(ByteReader(body).readBigEndian<uint16_t>(), body.substr(field));
    return Outcome::COMMAND;
}

std::string_view ImFrameReader::take(ByteRing& received, size_t count) {
    if (!_cipher) return received.take(count);
    _deciphered = received.take(count);
    _cipher->decipher(_deciphered);
    return _deciphered;
}

}  // namespace engine
