#include "renderer/buffers/VertexData.h"

#include "base/autoreleased.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"

namespace engine {

VertexData* VertexData::create() {
    return autoreleased(new VertexData);
}

bool VertexData::setStream(VertexBuffer* buffer, const StreamAttribute& attribute) {
    if (!buffer) return false;
    _streams[attribute.semantic] = {buffer, attribute};
    return true;
}

const StreamAttribute* VertexData::getStreamAttribute(int semantic) const {
    const auto found = _streams.find(semantic);
    return found == _streams.end() ? nullptr : &found->second.attribute;
}

VertexBuffer* VertexData::getStreamBuffer(int semantic) const {
    const auto found = _streams.find(semantic);
    return found == _streams.end() ? nullptr : found->second.buffer.get();
}

void VertexData::bindStreams() const {
    uint32_t mask = 0;
    for (const auto& [semantic, stream] : _streams) mask |= 1u << (semantic & 31);
    GLStateCache::enableVertexAttribs(mask);

    unsigned bound = 0;
    for (const auto& [semantic, stream] : _streams) {
        const unsigned name = stream.buffer->getVBO();
        if (name != bound) {
            glBindBuffer(GL_ARRAY_BUFFER, name);
            bound = name;
        }
        const StreamAttribute& attribute = stream.attribute;
        glVertexAttribPointer(semantic, attribute.size, attribute.type, attribute.normalize,
                              stream.buffer->getSizePerVertex(),
                              reinterpret_cast<const void*>(intptr_t(attribute.offset)));
    }
}

}  // namespace engine
