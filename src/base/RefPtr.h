#pragma once

#include <cstddef>
#include <utility>

namespace engine {

/// Holds one reference to an object. Every retained reference of the engine is one of these.
template <typename T>
class RefPtr {
public:
    RefPtr() = default;
    RefPtr(std::nullptr_t) {}
    RefPtr(T* object) : _object(object) {
        if (_object) _object->retain();
    }
    RefPtr(const RefPtr& other) : RefPtr(other._object) {}
    RefPtr(RefPtr&& other) noexcept : _object(std::exchange(other._object, nullptr)) {}
    template <typename U>
    RefPtr(const RefPtr<U>& other) : RefPtr(other.get()) {}
    ~RefPtr() {
        if (_object) _object->release();
    }

    /// Takes over the reference a freshly made object was born with.
    static RefPtr adopt(T* object) {
        RefPtr pointer;
        pointer._object = object;
        return pointer;
    }

    RefPtr& operator=(RefPtr other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }

    T* get() const { return _object; }
    T* operator->() const { return _object; }
    T& operator*() const { return *_object; }
    operator T*() const { return _object; }

private:
    T* _object = nullptr;
};

}  // namespace engine
