#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

namespace engine {

/// One direction of the cipher of the IM link and of the speech link. Its position runs on from call to call.
class ByteCipher {
public:
    using Key = std::array<uint8_t, 8>;

    /// Sixteen hexadecimal digits; from the first pair that is none, the bytes are 0.
    static Key parseKey(std::string_view digits);
    explicit ByteCipher(const Key& key);

    void encipher(std::span<char> bytes);
    void decipher(std::span<char> bytes);

private:
    Key _key;
    size_t _position = 0;
};

}  // namespace engine
