#pragma once

#include <algorithm>
#include <initializer_list>
#include <vector>

#include "base/RefPtr.h"

namespace engine {

/// A growable array that retains the objects in it.
template <typename T>
class Vector {
public:
    // T is a pointer type, as in Vector<Node*>.
    using Object = std::remove_pointer_t<T>;
    using iterator = typename std::vector<T>::iterator;
    using const_iterator = typename std::vector<T>::const_iterator;

    Vector() = default;
    Vector(std::initializer_list<T> objects) {
        for (T object : objects) pushBack(object);
    }
    Vector(const Vector& other) : _objects(other._objects) {
        for (T object : _objects) object->retain();
    }
    Vector(Vector&& other) noexcept : _objects(std::move(other._objects)) { other._objects.clear(); }
    ~Vector() { clear(); }
    Vector& operator=(Vector other) noexcept {
        _objects.swap(other._objects);
        return *this;
    }

    iterator begin() { return _objects.begin(); }
    iterator end() { return _objects.end(); }
    const_iterator begin() const { return _objects.begin(); }
    const_iterator end() const { return _objects.end(); }
    ssize_t size() const { return static_cast<ssize_t>(_objects.size()); }
    bool empty() const { return _objects.empty(); }
    T at(ssize_t index) const { return _objects[index]; }
    T operator[](ssize_t index) const { return _objects[index]; }
    T front() const { return _objects.front(); }
    T back() const { return _objects.back(); }
    void reserve(ssize_t count) { _objects.reserve(count); }

    bool contains(const Object* object) const { return getIndex(object) >= 0; }
    /// -1 when the object isn't in here.
    ssize_t getIndex(const Object* object) const {
        const auto at = std::find(_objects.begin(), _objects.end(), object);
        return at == _objects.end() ? -1 : at - _objects.begin();
    }

    void pushBack(T object) {
        object->retain();
        _objects.push_back(object);
    }
    void pushBack(const Vector& other) {
        for (T object : other) pushBack(object);
    }
    void insert(ssize_t index, T object) {
        object->retain();
        _objects.insert(_objects.begin() + index, object);
    }
    void replace(ssize_t index, T object) {
        object->retain();
        std::swap(_objects[index], object);
        object->release();
    }
    void swap(ssize_t first, ssize_t second) { std::swap(_objects[first], _objects[second]); }
    void reverse() { std::reverse(_objects.begin(), _objects.end()); }

    // Each object leaves the array before it is released: its destructor may look in here.
    iterator erase(iterator position) {
        T object = *position;
        const iterator next = _objects.erase(position);
        const auto index = next - _objects.begin();
        object->release();
        return _objects.begin() + index;
    }
    iterator erase(ssize_t index) { return erase(_objects.begin() + index); }
    void popBack() { erase(_objects.end() - 1); }
    void eraseObject(const Object* object) {
        const ssize_t index = getIndex(object);
        if (index >= 0) erase(index);
    }
    void clear() {
        std::vector<T> objects;
        objects.swap(_objects);
        for (T object : objects) object->release();
    }

private:
    std::vector<T> _objects;
};

}  // namespace engine
