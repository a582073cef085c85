#include "script/SignalCore.h"

#include <utility>

#include "script/PyValue.h"

namespace engine {

static SlotCallback& callbackOf(const PyOwned& slot) {
    return PyValue<SlotCallback>::of(slot.get());
}

PyObject* SignalCore::connect(PyObject* signal, PyObject* callable) {
    PyOwned slot = PyValue<SlotCallback>::make();
    if (!slot || !callbackOf(slot).set(signal, callable)) return nullptr;
    change(SlotKey::of(callable), PyOwned::share(slot.get()));
    return slot.take();
}

void SignalCore::change(SlotKey dropped, PyOwned added) {
    const std::shared_ptr<const SlotList> before = _slots;
    for (const PyOwned& slot : *before) {
        SlotCallback& callback = callbackOf(slot);
        if (dropped == SlotKey() || callback.key() == dropped || callback.isDead()) callback.releaseCallable();
    }
    // Scripts may have changed the list meanwhile. None runs from here until the new one is in place.
    auto slots = std::make_shared<SlotList>();
    for (const PyOwned& slot : *_slots) {
        if (!callbackOf(slot).isReleased()) slots->push_back(PyOwned::share(slot.get()));
    }
    if (added) slots->push_back(std::move(added));
    const std::shared_ptr<const SlotList> old = std::exchange(_slots, std::move(slots));
}

PyObject* SignalCore::emit(PyObject* arguments, PyObject* keywords) {
    if (!_idle) Py_RETURN_NONE;
    const std::shared_ptr<const SlotList> slots = _slots;
    const bool mayNest = reentrant;
    _idle = mayNest;
    bool succeeded = true;
    for (const PyOwned& slot : *slots) {
        SlotCallback& callback = callbackOf(slot);
        if (!callback.isCallableNow()) continue;
        callback.idle = mayNest && callback.reentrant;
        succeeded = callback.call(arguments, keywords);
        callback.idle = true;
        if (!succeeded) break;
    }
    _idle = true;
    if (!succeeded) return nullptr;
    Py_RETURN_NONE;
}

int SignalCore::traverse(visitproc visit, void* arg) const {
    for (const PyOwned& slot : *_slots) Py_VISIT(slot.get());
    return 0;
}

}  // namespace engine
