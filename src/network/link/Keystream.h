#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace engine {

/// One direction of the game link's cipher, as docs/protocol.md has it. Enciphering and deciphering are the same.
class Keystream {
public:
    enum class Direction { RECEIVE, SEND };

    Keystream(uint32_t seed, Direction direction);
    /// The seed that a server hides in the value of "SetSeed2".
    static uint32_t unveilSeed(uint32_t value);

    void ApplyKeystream(std::span<char> bytes);

private:
    void refill();

    std::array<uint32_t, 1024> _block;
    size_t _position = sizeof(_block);  // In bytes.
    uint32_t _register;
    uint32_t _first, _second;  // What each refill adds to the register.
};

}  // namespace engine
