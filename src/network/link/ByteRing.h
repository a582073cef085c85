#pragma once

#include <span>
#include <string_view>

namespace engine {

/// The bytes that wait on one side of a connection, first in first out. The ring's memory stands twice in a row in the
/// address space, so that what runs over its end still lies in one piece.
class ByteRing {
public:
    static constexpr size_t capacity = 640 * 1024;  // Whole pages, also of 64 KiB.

    ByteRing();
    ~ByteRing();
    ByteRing(const ByteRing&) = delete;
    ByteRing& operator=(const ByteRing&) = delete;

    size_t size() const { return _size; }
    size_t freeSpace() const { return capacity - _size; }
    std::string_view bytes() const { return {_memory + _head, _size}; }
    void clear() { _size = 0; }

    /// The oldest bytes, at most size(). They stay where they are until the next write.
    std::string_view take(size_t count) {
        const std::string_view taken(_memory + _head, count);
        _head = (_head + count) % capacity;
        _size -= count;
        return taken;
    }

    /// All that is free. What was filled from its start is then committed.
    std::span<char> room() { return {_memory + (_head + _size) % capacity, freeSpace()}; }
    void commit(size_t count) { _size += count; }

    /// All or nothing.
    bool write(std::string_view bytes) {
        if (bytes.size() > freeSpace()) return false;
        commit(bytes.copy(room().data(), bytes.size()));
        return true;
    }

private:
    char* const _memory;
    size_t _head = 0;
    size_t _size = 0;
};

}  // namespace engine
