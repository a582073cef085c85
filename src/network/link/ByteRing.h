#pragma once

#include <cstring>
#include <memory>
#include <span>
#include <string_view>

namespace engine {

/// The bytes that wait on one side of a connection, first in first out. Instead of wrapping round the end they move to
/// the front when room gets short, so that every frame lies in one piece.
class ByteRing {
public:
    static constexpr size_t capacity = 640 * 1024;

    size_t size() const { return _end - _head; }
    size_t freeSpace() const { return capacity - size(); }
    std::string_view bytes() const { return {_data.get() + _head, size()}; }
    void clear() { _head = _end = 0; }

    /// The oldest bytes, at most size(). They stay where they are until the next write.
    std::string_view take(size_t count) {
        const std::string_view taken(_data.get() + _head, count);
        _head += count;
        return taken;
    }

    /// Room behind the bytes: at least as much as wanted, unless less is free. What was filled is then committed.
    std::span<char> reserve(size_t wanted) {
        if (_head > 0 && (capacity - _end < wanted || size() == 0)) {
            std::memmove(_data.get(), _data.get() + _head, size());
            _end -= _head;
            _head = 0;
        }
        return {_data.get() + _end, capacity - _end};
    }
    void commit(size_t count) { _end += count; }

    /// All or nothing.
    bool write(std::string_view bytes) {
        if (bytes.size() > freeSpace()) return false;
        commit(bytes.copy(reserve(bytes.size()).data(), bytes.size()));
        return true;
    }

private:
    const std::unique_ptr<char[]> _data = std::make_unique_for_overwrite<char[]>(capacity);
    size_t _head = 0;
    size_t _end = 0;
};

}  // namespace engine
