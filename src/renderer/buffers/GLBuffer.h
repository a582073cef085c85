#pragma once

#include <cstddef>

namespace engine {

/// One GL buffer object of items of a fixed size. It is filled through GL_ARRAY_BUFFER whatever it holds: the target
/// for indices belongs to the bound vertex array, which an upload must not change.
class GLBuffer {
public:
    GLBuffer(int itemSize, int itemCount, unsigned usage);
    ~GLBuffer();
    GLBuffer(const GLBuffer&) = delete;
    GLBuffer& operator=(const GLBuffer&) = delete;

    /// Gives the buffer its storage; what it held is lost.
    void allocate(unsigned usage);
    /// Writes items from the given first one on; what doesn't fit is left out. False when there is nothing to write.
    /// The log calls the items and their number by the given words.
    bool update(const void* items, int count, int begin, const char* itemsWord, const char* numberWord);

    unsigned name() const { return _name; }
    int itemSize() const { return _itemSize; }
    int itemCount() const { return _itemCount; }
    size_t size() const { return size_t(_itemSize) * _itemCount; }

private:
    unsigned _name = 0;
    int _itemSize;
    int _itemCount;
};

}  // namespace engine
