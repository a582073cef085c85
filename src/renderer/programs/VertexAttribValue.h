#pragma once

#include <functional>

namespace engine {

struct VertexAttrib;

/// Where a vertex attribute reads its data: a pointer into the bound buffer, or a function that sets it up.
class VertexAttribValue {
public:
    using Callback = std::function<void(const VertexAttrib*)>;

    VertexAttribValue() = default;
    /// The record must outlive the value.
    explicit VertexAttribValue(const VertexAttrib* vertexAttrib) : _vertexAttrib(vertexAttrib) {}

    // Either enables the attribute.
    void setPointer(int size, unsigned type, bool normalized, int stride, const void* pointer);
    void setCallback(Callback callback);

    const VertexAttrib* getVertexAttrib() const { return _vertexAttrib; }
    bool isEnabled() const { return _enabled; }

    void apply() const;

private:
    const VertexAttrib* _vertexAttrib = nullptr;
    bool _enabled = false;
    bool _normalized = false;
    int _size = 0;
    unsigned _type = 0;
    int _stride = 0;
    const void* _pointer = nullptr;
    Callback _callback;
};

}  // namespace engine
