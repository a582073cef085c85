#pragma once

#include <memory>
#include <vector>

#include "script/SlotCallback.h"

namespace engine {

/// The connections of a signal, in their order. Scripts run in the middle of almost everything here: what is called may
/// connect, disconnect and emit again. So a list of slots is never changed, but replaced by another.
class SignalCore {
public:
    /// A new "CSlot"; null with a TypeError set.
    PyObject* connect(PyObject* signal, PyObject* callable);
    /// The empty key stands for all connections.
    void disconnect(SlotKey key) { change(key, {}); }
    /// Null when a slot raised: the slots behind it aren't called.
    PyObject* emit(PyObject* arguments, PyObject* keywords);

    int traverse(visitproc visit, void* argument) const;
    void clear() { disconnect({}); }

    /// May a slot emit the signal again?
    bool reentrant = true;

private:
    using SlotList = std::vector<PyOwned>;

    /// Drops the connections with this key and the dead ones, and adds another.
    void change(SlotKey dropped, PyOwned added);

    std::shared_ptr<const SlotList> _slots = std::make_shared<SlotList>();
    bool _idle = true;
};

}  // namespace engine
