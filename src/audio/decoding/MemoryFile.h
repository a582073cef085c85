#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <string_view>

namespace engine {

/// Bytes in memory, read the way the decoding libraries read a file. It doesn't own them.
class MemoryFile {
public:
    explicit MemoryFile(std::string_view bytes) : _bytes(bytes) {}
    /// What the libraries hand to their callbacks.
    static MemoryFile& of(void* source) { return *static_cast<MemoryFile*>(source); }

    int64_t size() const { return static_cast<int64_t>(_bytes.size()); }
    int64_t position() const { return _position; }

    /// Whole elements only; gives their number.
    size_t read(void* destination, size_t elementSize, size_t count) {
        if (elementSize == 0) return 0;
        count = std::min(count, static_cast<size_t>(size() - _position) / elementSize);
        if (count > 0) std::memcpy(destination, _bytes.data() + _position, count * elementSize);
        _position += static_cast<int64_t>(count * elementSize);
        return count;
    }

    /// As fseek, but never out of the bytes.
    bool seek(int64_t offset, int origin) {
        if (origin != SEEK_SET && origin != SEEK_CUR && origin != SEEK_END) return false;
        const int64_t from = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? _position : size();
        if (offset < -from || offset > size() - from) return false;
        _position = from + offset;
        return true;
    }

private:
    std::string_view _bytes;
    int64_t _position = 0;
};

}  // namespace engine
