#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// Bytes of a frame's body, on the wire and expanded.
inline constexpr size_t longestFrame = 1 << 20;

constexpr bool isIntegerWidth(size_t bytes) {
    return bytes == 1 || bytes == 2 || bytes == 4 || bytes == 8;
}

/// A received command, whose fields scripts read one after another; or none, which reads like an empty one. No read
/// fails: what is missing at the end counts as zeros.
class CServerCommand {
public:
    /// Keeps the memory, so that a stream of commands costs no allocations.
    void assign(uint16_t id, std::string_view body) {
        _body.assign(body);
        _position = 0;
        _id = id;
        _present = true;
    }
    void clear() {
        _body.clear();
        _position = _id = 0;
        _present = false;
    }
    explicit operator bool() const { return _present; }

    int id() const { return _id; }
    std::string_view body() const { return _body; }
    bool isAtEnd() const { return _position == _body.size(); }

    /// Fewer bytes when the body ends.
    std::string_view ReadData(size_t count);
    std::string_view ReadRest() { return ReadData(_body.size()); }
    /// Bit 0 is the highest. The byte is used up with its last bit.
    int ReadBits(int offset, int count);
    /// All of the bytes are used up, and the lowest eight kept.
    uint64_t readLittleEndian(size_t count);
    /// For an integer's width.
    uint64_t readBigEndian(size_t width);
    /// Behind a big-endian count of 16 bits.
    std::string_view readCounted() { return ReadData(readBigEndian(2)); }
    // A count of 0 stands for the rest.
    /// The field up to its first zero.
    std::string_view readText(size_t count);
    std::string readPadded(size_t count);

private:
    std::string _body;
    size_t _position = 0;
    uint16_t _id = 0;
    bool _present = false;
};

}  // namespace engine
