#include "renderer/image/GifPixelReader.h"

#include <algorithm>

namespace engine {

static constexpr int noCode = -1;

GifPixelReader::GifPixelReader(ByteReader& reader) : _reader(reader) {
    const int indexBits = reader.read<uint8_t>();
    _ended = indexBits < 1 || indexBits > 8;
    _clearCode = _ended ? 0 : 1 << indexBits;
    clearTable();
}

void GifPixelReader::read(uint8_t* indices, size_t count) {
    while (count > 0) {
        if (_stringLeft == 0 && !unpackString()) {
            std::memset(indices, 0, count);
            return;
        }
        const size_t copied = std::min(count, _stringLeft);
        std::memcpy(indices, _string.end() - _stringLeft, copied);
        _stringLeft -= copied;
        indices += copied;
        count -= copied;
    }
}

void GifPixelReader::finish() {
    do _reader.skip(_blockLeft);
    while (openBlock());
}

bool GifPixelReader::unpackString() {
    int code = _ended ? noCode : nextCode();
    while (code == _clearCode) {
        clearTable();
        code = nextCode();
    }
    // Only a code that was given before, or the one about to be, means anything; after a clear, only a single index.
    const int highestCode = _previousCode == noCode ? _clearCode - 1 : _nextFreeCode;
    if (code == noCode || code == _clearCode + 1 || code > highestCode) {
        _ended = true;
        return false;
    }

    uint8_t* start = _string.end();
    int rest = code;
    if (code == _nextFreeCode) {
        // The previous string and its own first index, which isn't known yet: it goes here below.
        --start;
        rest = _previousCode;
    }
    for (; rest > _clearCode; rest = _prefixes[rest]) *--start = _lastIndices[rest];
    *--start = static_cast<uint8_t>(rest);
    if (code == _nextFreeCode) _string.back() = *start;

    if (_previousCode != noCode) addString(*start);
    _previousCode = code;
    _stringLeft = _string.end() - start;
    return true;
}

void GifPixelReader::clearTable() {
    _nextFreeCode = _clearCode + 2;
    _previousCode = noCode;
    _codeSize = 1;
    while (1 << _codeSize < _nextFreeCode) ++_codeSize;
}

void GifPixelReader::addString(uint8_t lastIndex) {
    // A full table stays as it is until it is cleared.
    if (_nextFreeCode == mostCodes) return;
    _prefixes[_nextFreeCode] = static_cast<uint16_t>(_previousCode);
    _lastIndices[_nextFreeCode] = lastIndex;
    ++_nextFreeCode;
    if (_nextFreeCode == 1 << _codeSize && _nextFreeCode < mostCodes) ++_codeSize;
}

int GifPixelReader::nextCode() {
    while (_bitCount < _codeSize) {
        if (_blockLeft == 0 && !openBlock()) return noCode;
        _bits |= static_cast<uint32_t>(_reader.read<uint8_t>()) << _bitCount;
        _bitCount += 8;
        --_blockLeft;
    }
    const int code = static_cast<int>(_bits & ((1u << _codeSize) - 1));
    _bits >>= _codeSize;
    _bitCount -= _codeSize;
    return code;
}

bool GifPixelReader::openBlock() {
    if (!_lastBlockSeen) _blockLeft = _reader.read<uint8_t>();
    // A cut file reads as zero, which ends the blocks as well.
    if (_blockLeft == 0) _lastBlockSeen = true;
    return !_lastBlockSeen;
}

}  // namespace engine
