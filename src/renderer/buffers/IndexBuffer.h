#pragma once

#include "base/Ref.h"
#include "renderer/buffers/GLBuffer.h"

namespace engine {

/// Indices in GL memory, of 16 or 32 bits.
class IndexBuffer : public Ref {
public:
    enum Type { BITS_16, BITS_32 };

    /// Null without indices.
    static IndexBuffer* create(Type type, int indexNumber, unsigned usage);

    /// Writes indices from the given first one on; what doesn't fit is left out. False when there is nothing to write.
    bool updateIndices(const void* indices, int count, int begin);

    unsigned getVBO() const { return _buffer.name(); }
    Type getType() const { return _type; }
    int getSizePerIndex() const { return _buffer.itemSize(); }
    int getIndexNumber() const { return _buffer.itemCount(); }
    size_t getSize() const { return _buffer.size(); }

private:
    IndexBuffer(Type type, int indexNumber, unsigned usage);

    Type _type;
    GLBuffer _buffer;
};

}  // namespace engine
