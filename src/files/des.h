#pragma once

#include <array>
#include <cstdint>

namespace engine {

/// One key of the Data Encryption Standard, ready for use. Parity bits are not looked at.
class DesKey {
public:
    DesKey() = default;
    explicit DesKey(const uint8_t* bytes);

    uint64_t encrypt(uint64_t block) const { return run(block, false); }
    uint64_t decrypt(uint64_t block) const { return run(block, true); }

private:
    uint64_t run(uint64_t block, bool backwards) const;

    /// For each round the eight groups of six bits.
    std::array<std::array<uint8_t, 8>, 16> _rounds{};
};

}  // namespace engine
