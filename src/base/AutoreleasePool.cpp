#include "base/AutoreleasePool.h"

#include <algorithm>

#include "base/Ref.h"

namespace engine {

static PoolManager* poolManager = nullptr;

AutoreleasePool::AutoreleasePool(std::string name) : _name(std::move(name)) {
    _objects.reserve(150);
    PoolManager::getInstance()->push(this);
}

AutoreleasePool::~AutoreleasePool() {
    while (!_objects.empty()) clear();
    PoolManager::getInstance()->pop();
}

bool AutoreleasePool::contains(const Ref* object) const {
    return std::find(_objects.begin(), _objects.end(), object) != _objects.end();
}

void AutoreleasePool::clear() {
    // By index: a release may autorelease something else, which then waits for the next clear.
    const size_t count = _objects.size();
    for (size_t i = 0; i < count; ++i) _objects[i]->release();
    _objects.erase(_objects.begin(), _objects.begin() + count);
}

PoolManager* PoolManager::getInstance() {
    if (!poolManager) {
        poolManager = new PoolManager;
        new AutoreleasePool("engine autorelease pool");
    }
    return poolManager;
}

void PoolManager::destroyInstance() {
    delete poolManager;
    poolManager = nullptr;
}

PoolManager::~PoolManager() {
    while (!_pools.empty()) delete _pools.back();
}

bool PoolManager::isObjectInPools(const Ref* object) const {
    return std::any_of(_pools.begin(), _pools.end(), [=](auto* pool) { return pool->contains(object); });
}

}  // namespace engine
