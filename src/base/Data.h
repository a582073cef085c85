#pragma once

#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <string_view>
#include <utility>

namespace engine {

/// An owned byte buffer, as every whole-file read returns it.
class Data {
public:
    static const Data Null;

    Data() = default;
    Data(const Data& other) { copy(other._bytes, other._size); }
    Data(Data&& other) noexcept : _bytes(std::exchange(other._bytes, nullptr)), _size(std::exchange(other._size, 0)) {}
    ~Data() { std::free(_bytes); }
    Data& operator=(Data other) noexcept {
        std::swap(_bytes, other._bytes);
        std::swap(_size, other._size);
        return *this;
    }

    unsigned char* getBytes() const { return _bytes; }
    int64_t getSize() const { return _size; }
    bool isNull() const { return !_bytes || _size == 0; }
    std::string_view text() const { return {reinterpret_cast<const char*>(_bytes), static_cast<size_t>(_size)}; }

    /// The bytes may be a part of this very buffer. Stays empty when there is no memory for them.
    void copy(const void* bytes, int64_t size) {
        Data own = size > 0 ? allocate(size) : Data();
        if (own._bytes) std::memcpy(own._bytes, bytes, size);
        *this = std::move(own);
    }
    /// Takes over a buffer made with malloc.
    void fastSet(unsigned char* bytes, int64_t size) {
        std::free(_bytes);
        _bytes = bytes;
        _size = size;
    }
    /// Gives the buffer to the caller, who frees it.
    unsigned char* takeBuffer(int64_t* size = nullptr) {
        if (size) *size = _size;
        _size = 0;
        return std::exchange(_bytes, nullptr);
    }
    void clear() { fastSet(nullptr, 0); }

    /// Room for that many bytes and a zero byte after them, so that the content can serve as a text without a copy.
    /// Its buffer is null only when there is no memory for it.
    static Data allocate(int64_t size);

private:
    unsigned char* _bytes = nullptr;
    int64_t _size = 0;
};

inline const Data Data::Null;

}  // namespace engine
