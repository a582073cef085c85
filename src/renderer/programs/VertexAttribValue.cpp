#include "renderer/programs/VertexAttribValue.h"

#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"

namespace engine {

void VertexAttribValue::setPointer(int size, unsigned type, bool normalized, int stride, const void* pointer) {
    _size = size;
    _type = type;
    _normalized = normalized;
    _stride = stride;
    _pointer = pointer;
    _callback = nullptr;
    _enabled = true;
}

void VertexAttribValue::setCallback(Callback callback) {
    _callback = std::move(callback);
    _enabled = true;
}

void VertexAttribValue::apply() const {
    if (!_enabled) return;
    if (_callback) return _callback(_vertexAttrib);
    glVertexAttribPointer(_vertexAttrib->index, _size, _type, _normalized, _stride, _pointer);
}

}  // namespace engine
