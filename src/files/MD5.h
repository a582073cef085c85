#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <istream>
#include <string>
#include <string_view>

namespace engine {

/// The MD5 digest of bytes that come in pieces. More may follow after a digest was taken. To tell files apart, not to
/// keep anything secret.
class MD5 {
public:
    using Digest = std::array<uint8_t, 16>;

    MD5() = default;
    MD5(const void* bytes, size_t length) { update(bytes, length); }
    explicit MD5(std::string_view text) { update(text); }
    explicit MD5(std::istream& stream) { update(stream); }

    void update(const void* bytes, size_t length);
    void update(std::string_view text) { update(text.data(), text.size()); }
    /// To its end.
    void update(std::istream& stream);

    Digest digest() const;
    /// In small hexadecimal digits.
    std::string toString() const;

private:
    void addBlock(const uint8_t* block);

    std::array<uint32_t, 4> _state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    uint64_t _length = 0;  // In bytes.
    std::array<uint8_t, 64> _block;
};

}  // namespace engine
