#include <map>

#include "bindings/modules/modules.h"
#include "script/PyValue.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"
#include "script/SignalCore.h"
#include "script/guarded.h"
#include "script/scriptCalls.h"
#include "script/scriptCatalog.h"

namespace engine {

using Signal = PyValue<SignalCore>;
using Slot = PyValue<SlotCallback>;

/// Answers the flag after setting it, when the call says to what.
static PyObject* askFlag(bool& flag, PyObject* arguments, PyObject* keywords, const char* name) {
    const char* const names[] = {name, nullptr};
    PyObject* value = Py_None;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "|O", const_cast<char**>(names), &value)) return nullptr;
    const int wanted = value == Py_None ? flag : PyObject_IsTrue(value);
    if (wanted < 0) return nullptr;
    flag = wanted;
    return PyBool_FromLong(flag);
}

// CSignal.

static PyObject* connect(PyObject* self, PyObject* callable) {
    return Signal::of(self).connect(self, callable);
}

static PyObject* emit(PyObject* self, PyObject* arguments, PyObject* keywords) {
    return Signal::of(self).emit(arguments, keywords);
}

/// A key that a script made of identities: id(object), id(function).
static bool readKey(PyObject* sequence, SlotKey& key) {
    const void** const parts[] = {&key.object, &key.function};
    const Py_ssize_t count = PySequence_Size(sequence);
    for (Py_ssize_t i = 0; i < count && i < 2; ++i) {
        const PyOwned item(PySequence_GetItem(sequence, i));
        const PyOwned number(item ? PyNumber_Int(item.get()) : nullptr);
        *parts[i] = number ? PyLong_AsVoidPtr(number.get()) : nullptr;
    }
    return !PyErr_Occurred();
}

static PyObject* disconnect(PyObject* self, PyObject* arguments, PyObject* keywords) {
    static const char* const names[] = {"func", "iskey", nullptr};
    PyObject* function;
    int isKey = 0;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "O|i", const_cast<char**>(names), &function, &isKey)) {
        return nullptr;
    }
    SlotKey key;
    if (!isKey) {
        key = SlotKey::of(function);
    } else if (PySequence_Check(function) && !readKey(function, key)) {
        return nullptr;
    }
    Signal::of(self).disconnect(key);
    Py_RETURN_NONE;
}

static PyObject* askSignalReentrant(PyObject* self, PyObject* arguments, PyObject* keywords) {
    return askFlag(Signal::of(self).reentrant, arguments, keywords, "_itercall");
}

static constexpr ScriptMethod signalMethods[] = {
    plainMethod("disconnect(func, iskey=0)", guarded<disconnect>),
    plainMethod("connect(callback) -> CSlot", guarded<connect>, METH_O),
    plainMethod("emit", guarded<emit>),
    plainMethod("itercall(_itercall=None) -> flag", askSignalReentrant),
};

// CSlot.

static PyObject* disconnectSlot(PyObject* self, PyObject*) {
    const SlotCallback& callback = Slot::of(self);
    const PyOwned signal = PyOwned::share(callback.owner());
    if (signal) Signal::of(signal.get()).disconnect(callback.key());
    Py_RETURN_NONE;
}

static PyObject* releaseSlot(PyObject* self, PyObject*) {
    Slot::of(self).releaseCallable();
    Py_RETURN_NONE;
}

static PyObject* askEnabled(PyObject* self, PyObject* arguments, PyObject* keywords) {
    return askFlag(Slot::of(self).enabled, arguments, keywords, "_enable");
}

static PyObject* askSlotReentrant(PyObject* self, PyObject* arguments, PyObject* keywords) {
    return askFlag(Slot::of(self).reentrant, arguments, keywords, "_itercall");
}

static constexpr ScriptMethod slotMethods[] = {
    plainMethod("disconnect", guarded<disconnectSlot>, METH_NOARGS),
    plainMethod("enable(_enable=None) -> flag", askEnabled),
    plainMethod("release", releaseSlot, METH_NOARGS),
    plainMethod("itercall(_itercall=None) -> flag", askSlotReentrant),
};

// CUnbound.

/// As an attribute of a class it gives each instance a signal of its own, which goes with the instance.
class InstanceSignals {
public:
    PyObject* signalOf(PyObject* self, PyObject* instance);
    void forget(PyObject* instance) { const auto gone = _entries.extract(instance); }

    int traverse(visitproc visit, void* arg) const {
        for (const auto& [instance, entry] : _entries) {
            Py_VISIT(entry.reference.get());
            Py_VISIT(entry.signal.get());
        }
        return 0;
    }
    void clear() { const auto gone = std::exchange(_entries, {}); }

private:
    struct Entry {
        PyOwned reference;  // Weak; it calls an InstanceEnd.
        PyOwned signal;
    };
    std::map<PyObject*, Entry> _entries;
};

/// Called when an instance goes.
struct InstanceEnd {
    PyOwned signals;  // A weak reference to the CUnbound.
    PyObject* instance = nullptr;

    int traverse(visitproc visit, void* arg) const {
        Py_VISIT(signals.get());
        return 0;
    }
    void clear() {}
};

using Unbound = PyValue<InstanceSignals>;
using Clean = PyValue<InstanceEnd>;

PyObject* InstanceSignals::signalOf(PyObject* self, PyObject* instance) {
    if (!PyType_SUPPORTS_WEAKREFS(Py_TYPE(instance))) {
        PyErr_Format(PyExc_TypeError, "<%s object at %p> not support ref.", Py_TYPE(instance)->tp_name, instance);
        return nullptr;
    }
    const auto found = _entries.find(instance);
    // One that its instance asked for while it ended stays behind, and its address may belong to another by now.
    if (found != _entries.end() && GetPyWeakRefTarget(found->second.reference.get())) {
        return PyOwned::share(found->second.signal.get()).take();
    }

    const PyOwned end = Clean::make();
    Entry entry{{}, Signal::make()};
    if (!end || !entry.signal) return nullptr;
    Clean::of(end.get()).signals = PyOwned(PyWeakref_NewRef(self, nullptr));
    Clean::of(end.get()).instance = instance;
    entry.reference = PyOwned(PyWeakref_NewRef(instance, end.get()));
    if (!entry.reference) return nullptr;
    PyObject* signal = PyOwned::share(entry.signal.get()).take();
    std::swap(_entries[instance], entry);
    return signal;
}

static PyObject* getSignal(PyObject* self, PyObject* instance, PyObject*) {
    if (!instance || instance == Py_None) return PyOwned::share(self).take();
    return Unbound::of(self).signalOf(self, instance);
}

static PyObject* endInstance(PyObject* self, PyObject*, PyObject*) {
    const InstanceEnd& end = Clean::of(self);
    const PyOwned signals = PyOwned::share(GetPyWeakRefTarget(end.signals.get()));
    if (signals) Unbound::of(signals.get()).forget(end.instance);
    Py_RETURN_NONE;
}

template <typename T>
static PyObject* make(PyTypeObject*, PyObject*, PyObject*) {
    return T::make().take();
}

void makeSlotModule() {
    PyObject* module = makeScriptModule("C_slot", {});
    if (!module) return;
    Unbound::type.tp_new = make<Unbound>;
    Unbound::type.tp_descr_get = guarded<getSignal>;
    Slot::type.tp_methods = makeMethodTable(slotMethods);
    Signal::type.tp_methods = makeMethodTable(signalMethods);
    Signal::type.tp_new = make<Signal>;
    Signal::type.tp_call = guarded<emit>;
    Clean::type.tp_call = endInstance;
    Unbound::addTo(module, "CUnbound", "slot.unbound_signal") && Slot::addTo(module, "CSlot", "slot.slot") &&
        Signal::addTo(module, "CSignal", "slot.signal") && Clean::addTo(module, "_clean", "slot._clean");

    // They are no wrappers, and have such descriptions only for the authors' page.
    static const ScriptType described[] = {
        {.name = "CUnbound", .ancestor = nullptr},
        {.name = "CSlot", .methods = slotMethods, .ancestor = nullptr},
        {.name = "CSignal", .methods = signalMethods, .ancestor = nullptr},
    };
    for (const ScriptType& type : described) scriptCatalog()["C_slot"].types[type.name] = &type;
}

}  // namespace engine
