#include "network/ByteCipher.h"

#include <bit>
#include <charconv>

namespace engine {

namespace {

using Table = std::array<std::array<uint8_t, 256>, 8>;

constexpr uint8_t scheduled(size_t row, uint8_t value) {
    return std::rotl(static_cast<uint8_t>(167 * value + 31 * row + 13), 3);
}

constexpr uint8_t encrypted(size_t row, uint8_t value) {
    return std::rotl(static_cast<uint8_t>((77 + 2 * row) * value + 53 * row + 101), 5);
}

constexpr Table decryption = [] {
    Table table{};
    for (size_t row = 0; row < table.size(); ++row) {
        for (int value = 0; value < 256; ++value) table[row][encrypted(row, value)] = value;
    }
    return table;
}();

}  // namespace

ByteCipher::Key ByteCipher::parseKey(std::string_view digits) {
    Key key{};
    for (uint8_t& byte : key) {
        const std::string_view pair = digits.substr(0, 2);
        const auto [end, error] = std::from_chars(pair.data(), pair.data() + pair.size(), byte, 16);
        if (error != std::errc()) break;
        digits.remove_prefix(end - pair.data());
    }
    return key;
}

ByteCipher::ByteCipher(const Key& key) {
    uint8_t running = 0;
    for (size_t i = 0; i < key.size(); ++i) _key[i] = running = scheduled(i, running ^ key[i]);
}

void ByteCipher::encipher(std::span<char> bytes) {
    for (char& byte : bytes) {
        byte = static_cast<char>(encrypted(_position, byte ^ _key[_position]));
        _position = (_position + 1) % _key.size();
    }
}

void ByteCipher::decipher(std::span<char> bytes) {
    for (char& byte : bytes) {
        byte = static_cast<char>(_key[_position] ^ decryption[_position][static_cast<uint8_t>(byte)]);
        _position = (_position + 1) % _key.size();
    }
}

}  // namespace engine
