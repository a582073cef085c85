#pragma once

namespace engine {

/// Counts the owners of an opened file. It starts at 0: the first Release deletes what nobody has added a reference to.
class CCRefObject {
public:
    CCRefObject() = default;
    virtual ~CCRefObject() = default;
    CCRefObject(const CCRefObject&) = delete;
    CCRefObject& operator=(const CCRefObject&) = delete;

    void AddRef() { ++_count; }
    void Release() {
        if (_count-- <= 1) delete this;
    }

private:
    int _count = 0;
};

}  // namespace engine
