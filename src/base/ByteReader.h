#pragma once

#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace engine {

/// Reads little-endian binary data without ever leaving it. The first read that doesn't fit makes the reader
/// fail for good; from then on it gives zeros, so a caller may check once, at the end.
class ByteReader {
public:
    ByteReader(const void* bytes, size_t size) : _bytes(static_cast<const uint8_t*>(bytes)), _size(size) {}
    explicit ByteReader(std::string_view bytes) : ByteReader(bytes.data(), bytes.size()) {}

    bool ok() const { return !_failed; }
    size_t position() const { return _position; }
    size_t left() const { return _failed ? 0 : _size - _position; }

    template <typename T>
    T read() {
        static_assert(std::is_trivially_copyable_v<T>);
        T value{};
        if (const uint8_t* from = take(sizeof(T))) std::memcpy(&value, from, sizeof(T));
        return value;
    }
    template <typename T>
    T readBigEndian() {
        static_assert(std::is_integral_v<T>);
        std::make_unsigned_t<T> value = 0;
        const uint8_t* from = take(sizeof(T));
        for (size_t i = 0; from && i < sizeof(T); ++i) value = static_cast<decltype(value)>(value << 8 | from[i]);
        return static_cast<T>(value);
    }

    /// The next bytes in place, or null when there aren't that many.
    const uint8_t* take(size_t count) {
        if (_failed || count > _size - _position) {
            _failed = true;
            return nullptr;
        }
        const uint8_t* from = _bytes + _position;
        _position += count;
        return from;
    }
    std::string_view text(size_t length) {
        const uint8_t* from = take(length);
        return from ? std::string_view(reinterpret_cast<const char*>(from), length) : std::string_view();
    }
    /// A count of records of at least `recordSize` bytes: fails when the rest can't hold them.
    template <typename T>
    size_t count(size_t recordSize) {
        const auto records = static_cast<uint64_t>(read<T>());
        if (recordSize && records > left() / recordSize) _failed = true;
        return _failed ? 0 : static_cast<size_t>(records);
    }
    bool seek(size_t position) {
        if (position > _size) _failed = true;
        if (!_failed) _position = position;
        return !_failed;
    }
    bool skip(size_t count) { return take(count) != nullptr || count == 0; }

private:
    const uint8_t* _bytes;
    size_t _size;
    size_t _position = 0;
    bool _failed = false;
};

}  // namespace engine
