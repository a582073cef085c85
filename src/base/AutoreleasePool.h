#pragma once

#include <string>
#include <vector>

namespace engine {

class Ref;

/// Objects to be released once at the end of the frame. Main thread only.
class AutoreleasePool {
public:
    explicit AutoreleasePool(std::string name = {});
    ~AutoreleasePool();

    void addObject(Ref* object) { _objects.push_back(object); }
    bool contains(const Ref* object) const;
    void clear();

private:
    std::vector<Ref*> _objects;
    std::string _name;
};

/// The stack of pools; the one on top takes what is autoreleased.
class PoolManager {
public:
    static PoolManager* getInstance();
    static void destroyInstance();

    AutoreleasePool* getCurrentPool() const { return _pools.back(); }
    void push(AutoreleasePool* pool) { _pools.push_back(pool); }
    void pop() { _pools.pop_back(); }
    bool isObjectInPools(const Ref* object) const;

private:
    PoolManager() { _pools.reserve(10); }
    ~PoolManager();

    std::vector<AutoreleasePool*> _pools;
};

}  // namespace engine
