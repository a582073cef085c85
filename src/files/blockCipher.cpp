#include "files/blockCipher.h"

#include <algorithm>
#include <cstring>

namespace engine {

static uint64_t load(const void* bytes) {
    uint64_t block;
    std::memcpy(&block, bytes, sizeof block);
    return __builtin_bswap64(block);
}

static void store(uint64_t block, void* bytes) {
    block = __builtin_bswap64(block);
    std::memcpy(bytes, &block, sizeof block);
}

static int keysOf(uint32_t algorithm) {
    return algorithm == CIPHER_DES ? 1 : algorithm == CIPHER_TRIPLE_DES ? 3 : 0;
}

BlockCipher::~BlockCipher() {
    explicit_bzero(static_cast<void*>(_keys), sizeof _keys);
    explicit_bzero(_waiting, sizeof _waiting);
}

int BlockCipher::init(uint32_t operation, uint32_t algorithm, uint32_t options, const void* key, size_t keyLength,
                      const void* vector) {
    _keyCount = keysOf(algorithm);
    if (!_keyCount || operation > CIPHER_DECRYPT || !key || keyLength != _keyCount * blockSize) {
        return CIPHER_PARAMETER_ERROR;
    }
    for (int i = 0; i < _keyCount; ++i) _keys[i] = DesKey(static_cast<const uint8_t*>(key) + i * blockSize);
    _encrypts = operation == CIPHER_ENCRYPT;
    _pads = options & CIPHER_PADDING;
    _chains = !(options & CIPHER_ECB);
    return reset(vector);
}

int BlockCipher::reset(const void* vector) {
    _chain = vector ? load(vector) : 0;
    _waitingCount = 0;
    return CIPHER_SUCCESS;
}

uint64_t BlockCipher::process(uint64_t block) {
    const uint64_t input = block;
    if (_encrypts && _chains) block ^= _chain;
    if (_keyCount == 1) {
        block = _encrypts ? _keys[0].encrypt(block) : _keys[0].decrypt(block);
    } else if (_encrypts) {
        block = _keys[2].encrypt(_keys[1].decrypt(_keys[0].encrypt(block)));
    } else {
        block = _keys[0].decrypt(_keys[1].encrypt(_keys[2].decrypt(block)));
    }
    if (!_encrypts && _chains) block ^= _chain;
    _chain = _encrypts ? block : input;
    return block;
}

int BlockCipher::update(const void* input, size_t inputLength, void* output, size_t capacity, size_t* written) {
    if (!input || !output || !written) return CIPHER_PARAMETER_ERROR;
    const size_t total = _waitingCount + inputLength;
    size_t length = total / blockSize * blockSize;
    if (!_encrypts && _pads && length && length == total) length -= blockSize;
    if (capacity < length) return CIPHER_OUTPUT_TOO_SMALL;

    const auto* from = static_cast<const uint8_t*>(input);
    const auto* end = from + inputLength;
    auto* to = static_cast<uint8_t*>(output);
    const auto fill = [&] {
        const size_t count = std::min<size_t>(blockSize - _waitingCount, end - from);
        std::memcpy(_waiting + _waitingCount, from, count);
        _waitingCount += count;
        from += count;
    };
    for (size_t done = 0; done < length; done += blockSize) {
        fill();
        store(process(load(_waiting)), to + done);
        _waitingCount = 0;
    }
    fill();
    *written = length;
    return CIPHER_SUCCESS;
}

int BlockCipher::final(void* output, size_t capacity, size_t* written) {
    if (!output || !written) return CIPHER_PARAMETER_ERROR;
    const bool isWhole = _waitingCount == 0 || _waitingCount == blockSize;
    if (!_pads && _waitingCount == 0) {
        *written = 0;
        return CIPHER_SUCCESS;
    }
    if (!_encrypts && (!isWhole || _waitingCount == 0)) return CIPHER_PARAMETER_ERROR;
    if (capacity < blockSize) return CIPHER_OUTPUT_TOO_SMALL;
    if (!_pads) return CIPHER_PARAMETER_ERROR;

    if (_encrypts) {
        const size_t padding = blockSize - _waitingCount;
        std::memset(_waiting + _waitingCount, static_cast<int>(padding), padding);
        store(process(load(_waiting)), output);
        *written = blockSize;
    } else {
        uint8_t block[blockSize];
        store(process(load(_waiting)), block);
        const size_t padding = block[blockSize - 1];
        if (padding > blockSize) return CIPHER_BAD_PADDING;
        const auto isPadding = [padding](uint8_t byte) { return byte == padding; };
        if (!std::all_of(block + blockSize - padding, block + blockSize, isPadding)) return CIPHER_BAD_PADDING;
        *written = blockSize - padding;
        std::memcpy(output, block, *written);
    }
    _waitingCount = 0;
    return CIPHER_SUCCESS;
}

size_t BlockCipher::getOutputLength(size_t inputLength, bool isFinal) const {
    return (inputLength + _waitingCount) / blockSize * blockSize + (isFinal && _encrypts && _pads ? blockSize : 0);
}

int blockCipherCrypt(uint32_t operation, uint32_t algorithm, uint32_t options, const void* key, size_t keyLength,
                     const void* vector, const void* input, size_t inputLength, void* output, size_t capacity,
                     size_t* written) {
    constexpr size_t blockSize = BlockCipher::blockSize;
    if (!written || !keysOf(algorithm)) return CIPHER_PARAMETER_ERROR;
    size_t needed = (inputLength + blockSize - 1) / blockSize * blockSize;
    if (operation == CIPHER_ENCRYPT && (options & CIPHER_PADDING) && needed == inputLength) needed += blockSize;
    if (capacity < needed) {
        *written = needed;
        return CIPHER_OUTPUT_TOO_SMALL;
    }

    BlockCipher cipher;
    int result = cipher.init(operation, algorithm, options, key, keyLength, vector);
    size_t first = 0, last = 0;
    if (result == CIPHER_SUCCESS && inputLength) result = cipher.update(input, inputLength, output, capacity, &first);
    if (result == CIPHER_SUCCESS) {
        result = cipher.final(static_cast<uint8_t*>(output) + first, capacity - first, &last);
    }
    if (result == CIPHER_SUCCESS) *written = first + last;
    return result;
}

}  // namespace engine
