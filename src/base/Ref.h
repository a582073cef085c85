#pragma once

#include <atomic>
#include <cstdint>

struct _object;
using PyObject = _object;

namespace engine {

/// Base of every engine object: a reference count, an id, and the link to the object's script wrapper.
/// An object whose count reaches zero is cut from its wrapper at once and deleted at the end of the frame.
class Ref {
public:
    Ref();
    virtual ~Ref();
    Ref(const Ref&) = delete;
    Ref& operator=(const Ref&) = delete;

    unsigned retain();
    virtual void release();
    Ref* autorelease();
    unsigned getReferenceCount() const { return _referenceCount.load(std::memory_order_relaxed); }

    /// 0 loading, 2 ready, 3 failed.
    virtual int getResState() const { return 2; }
    virtual bool isDestroyed() const { return false; }

    int getObjectId() const { return _objectId; }
    bool isPendingDelete() const { return _pendingDelete; }

    /// The live script wrapper, or null.
    PyObject* getPythonObject() const;
    /// Cuts the link to the wrapper on both sides.
    void detachPythonObject();
    /// The raw back-pointer; only script/ sets it.
    PyObject* wrapperLink() const { return _wrapper; }
    void setWrapperLink(PyObject* wrapper) { _wrapper = wrapper; }

    /// The script asked to hear through "OnAsyncDone" when the object's resources are ready.
    void setAsyncCallback(bool enabled, PyObject* argument);
    bool isAsyncEnabled() const { return _asyncEnabled; }
    PyObject* asyncCallbackArgument() const { return _asyncArgument; }
    void executeRefAsyncCallback();

    static Ref* createScriptOwned();

protected:
    /// Counts one owner less and tells whether it was the last; logs when there was none.
    bool dropReference();

private:
    friend class DeleteQueue;

    std::atomic<uint32_t> _referenceCount{1};
    int32_t _objectId;
    bool _pendingDelete = false;
    bool _asyncEnabled = false;
    PyObject* _asyncArgument = nullptr;
    PyObject* _wrapper = nullptr;
};

/// What Ref needs of the script host. script/ fills it when it starts; until then objects have no wrappers.
struct RefScriptHooks {
    bool (*isAlive)(PyObject* wrapper) = nullptr;
    void (*unlink)(PyObject* wrapper) = nullptr;
    void (*addReference)(PyObject* object) = nullptr;
    void (*dropReference)(PyObject* object) = nullptr;
    void (*callAsyncDone)(Ref& object) = nullptr;
};
extern RefScriptHooks refScriptHooks;

}  // namespace engine
