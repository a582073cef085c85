#include "network/link/GameFrameReader.h"

#include <algorithm>
#include <cstring>

namespace engine {

void GameFrameReader::setExtendedLengthBytes(int count) {
    if (count >= 1 && count <= 4) _extendedLengthBytes = count;
}

void GameFrameReader::forgetHalfReadFrame() {
    _expecting = Expecting::LENGTH;
}

GameFrameReader::Outcome GameFrameReader::read(ByteRing& received, CServerCommand& command) {
    std::string_view body;
    while (body.empty()) {  // An empty frame names no command.
        if (!readLength(received)) return Outcome::INCOMPLETE;
        if (_length > longestFrame) return Outcome::BAD_LENGTH;
        if (!readBody(received)) return Outcome::INCOMPLETE;
        _expecting = Expecting::LENGTH;
        body = _rawBody;
        if (const Outcome outcome = _keystream ? expand(body) : Outcome::COMMAND; outcome != Outcome::COMMAND) {
            return outcome;
        }
    }
    command.assign(static_cast<uint8_t>(body.front()), body.substr(1));
    return Outcome::COMMAND;
}

bool GameFrameReader::readLength(ByteRing& received) {
    if (_expecting == Expecting::LENGTH) {
        if (!readNumber(received, 1)) return false;
        _expecting = _length == 255 ? Expecting::EXTENDED_LENGTH : Expecting::BODY;
        _rawBody = {};
        _longBody.clear();
    }
    if (_expecting == Expecting::EXTENDED_LENGTH && readNumber(received, _extendedLengthBytes)) {
        _expecting = Expecting::BODY;
    }
    return _expecting == Expecting::BODY;
}

inline bool GameFrameReader::readNumber(ByteRing& received, size_t bytes) {
    if (received.size() < bytes) return false;
    char digits[sizeof(_length)] = {};
    received.take(bytes).copy(digits, bytes);
    if (_keystream) _keystream->ApplyKeystream({digits, bytes});
    std::memcpy(&_length, digits, sizeof(_length));
    return true;
}

bool GameFrameReader::readBody(ByteRing& received) {
    if (_length <= ByteRing::capacity) {
        if (received.size() < _length) return false;
        _rawBody = received.take(_length);
        return true;
    }
    _longBody += received.take(std::min(received.size(), _length - _longBody.size()));
    if (_longBody.size() < _length) return false;
    _rawBody = _longBody;
    return true;
}

GameFrameReader::Outcome GameFrameReader::expand(std::string_view& body) {
    _deciphered.assign(body);
    _keystream->ApplyKeystream(_deciphered);
    const CLZWDecompress::Outcome outcome = _expander.Decompress(_deciphered);
    body = _expander.output();
    if (outcome == CLZWDecompress::Outcome::EXPANDED) return Outcome::COMMAND;
    return outcome == CLZWDecompress::Outcome::TOO_LONG ? Outcome::EXPANDS_TOO_FAR : Outcome::BROKEN_CHAIN;
}

}  // namespace engine
