#pragma once

#include <cstddef>
#include <cstdint>

#include "files/des.h"

// DES and triple DES over any number of bytes. Stored texts and reports depend on them; use neither for anything new.

namespace engine {

enum CipherOperation : uint32_t { CIPHER_ENCRYPT = 0, CIPHER_DECRYPT = 1 };
/// Keys of 8 and of 24 bytes.
enum CipherAlgorithm : uint32_t { CIPHER_DES = 1, CIPHER_TRIPLE_DES = 2 };
/// Without CIPHER_ECB blocks are chained.
enum CipherOption : uint32_t { CIPHER_PADDING = 1, CIPHER_ECB = 2 };
enum CipherResult {
    CIPHER_SUCCESS = 0,
    CIPHER_PARAMETER_ERROR = -4300,
    CIPHER_OUTPUT_TOO_SMALL = -4301,
    CIPHER_NO_MEMORY = -4302,
    CIPHER_BAD_PADDING = -4304,
};

/// Enciphers or deciphers a stream in pieces. Every call answers with a CipherResult.
class BlockCipher {
public:
    static constexpr size_t blockSize = 8;

    BlockCipher() = default;
    ~BlockCipher();
    BlockCipher(const BlockCipher&) = delete;
    BlockCipher& operator=(const BlockCipher&) = delete;

    /// The vector, 8 bytes, starts a chain; null stands for zeros.
    int init(uint32_t operation, uint32_t algorithm, uint32_t options, const void* key, size_t keyLength,
             const void* vector);
    /// Nothing is consumed when the output can't hold what the input yields.
    int update(const void* input, size_t inputLength, void* output, size_t capacity, size_t* written);
    /// Ends the stream: padding is added or taken away.
    int final(void* output, size_t capacity, size_t* written);
    /// Forgets waiting input and starts a new chain.
    int reset(const void* vector);
    size_t getOutputLength(size_t inputLength, bool isFinal) const;

private:
    uint64_t process(uint64_t block);

    DesKey _keys[3];
    int _keyCount = 0;
    bool _encrypts = true;
    bool _pads = false;
    bool _chains = false;
    uint64_t _chain = 0;
    // When padding will be taken away, a whole last block waits here for the end.
    uint8_t _waiting[blockSize] = {};
    size_t _waitingCount = 0;
};

/// All at once. When the output is too small, `written` says how much it takes.
int blockCipherCrypt(uint32_t operation, uint32_t algorithm, uint32_t options, const void* key, size_t keyLength,
                     const void* vector, const void* input, size_t inputLength, void* output, size_t capacity,
                     size_t* written);

}  // namespace engine
