#include "base/Ref.h"

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "base/log.h"
#include "base/typeName.h"

namespace engine {

RefScriptHooks refScriptHooks;

static std::atomic<int32_t> lastObjectId{0};

Ref::Ref() : _objectId(++lastObjectId) {}

Ref::~Ref() {
    if (_asyncArgument) refScriptHooks.dropReference(_asyncArgument);
    detachPythonObject();
}

unsigned Ref::retain() {
    const uint32_t before = _referenceCount.fetch_add(1, std::memory_order_relaxed);
    if (before == 0) {
        logError("ASSERT Retain Error:%s：reference count should be greater than 0 ", typeName(*this).c_str());
    }
    return before + 1;
}

bool Ref::dropReference() {
    const uint32_t before = _referenceCount.fetch_sub(1, std::memory_order_acq_rel);
    if (before == 0) {
        logError("ASSERT Release Error:%s：reference count should be greater than 0 ", typeName(*this).c_str());
    }
    return before == 1;
}

void Ref::release() {
    if (dropReference()) DeleteQueue::getInstance().add(this);
}

Ref* Ref::autorelease() {
    PoolManager::getInstance()->getCurrentPool()->addObject(this);
    return this;
}

PyObject* Ref::getPythonObject() const {
    return _wrapper && refScriptHooks.isAlive(_wrapper) ? _wrapper : nullptr;
}

void Ref::detachPythonObject() {
    if (!_wrapper) return;
    refScriptHooks.unlink(_wrapper);
    _wrapper = nullptr;
}

void Ref::setAsyncCallback(bool enabled, PyObject* argument) {
    _asyncEnabled = enabled;
    PyObject* old = _asyncArgument;
    if (argument) refScriptHooks.addReference(argument);
    _asyncArgument = argument;
    if (old) refScriptHooks.dropReference(old);
}

void Ref::executeRefAsyncCallback() {
    retain();
    Scheduler::getMain()->performFunctionInMainThread([this] {
        if (refScriptHooks.callAsyncDone) refScriptHooks.callAsyncDone(*this);
        release();
    });
}

Ref* Ref::createScriptOwned() {
    return (new Ref)->autorelease();
}

}  // namespace engine
