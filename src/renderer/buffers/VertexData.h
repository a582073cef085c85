#pragma once

#include <map>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/buffers/VertexBuffer.h"

namespace engine {

/// How a vertex attribute lies in its buffer.
struct StreamAttribute {
    bool normalize = false;
    int offset = 0;    // bytes from the start of a vertex
    int semantic = 0;  // the attribute's GL index: GLProgram::SLOT_...
    unsigned type = 0;
    int size = 0;  // components
};

/// The vertex buffers of one drawing, a stream for each attribute.
class VertexData : public Ref {
public:
    static VertexData* create();

    /// Takes the place of the attribute's earlier stream. False without a buffer.
    bool setStream(VertexBuffer* buffer, const StreamAttribute& attribute);
    void removeStream(int semantic) { _streams.erase(semantic); }
    /// Null when there is no such stream.
    const StreamAttribute* getStreamAttribute(int semantic) const;
    VertexBuffer* getStreamBuffer(int semantic) const;
    size_t getStreamCount() const { return _streams.size(); }

    /// Enables the streams' attributes, and only these, and points them at their buffers.
    void bindStreams() const;

private:
    struct Stream {
        RefPtr<VertexBuffer> buffer;
        StreamAttribute attribute;
    };

    VertexData() = default;

    std::map<int, Stream> _streams;
};

}  // namespace engine
