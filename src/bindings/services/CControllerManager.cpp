#include "bindings/services/serviceBindings.h"
#include "services/devices/ControllerManager.h"

namespace engine {

static PyObject* setControllerDelegate(ControllerManager& manager, PyObject* delegate) {
    manager.setDelegate(nullptr);
    if (!PyOwned(PyWeakref_NewRef(delegate, nullptr))) return nullptr;
    manager.setDelegate(delegate);
    Py_RETURN_NONE;
}

/// The map is checked, but keyboards are no controllers here.
static PyObject* modifyKeyCodeMap(ControllerManager&, PyObject* codes) {
    bool fits = PyDict_Check(codes);
    PyObject *key, *value;
    for (Py_ssize_t at = 0; fits && PyDict_Next(codes, &at, &key, &value);) {
        fits = PyIndex_Check(key) && PyIndex_Check(value);
    }
    if (!fits) return PyErr_Format(PyExc_TypeError, "a dict of key codes is needed");
    Py_RETURN_NONE;
}

static constexpr ScriptMethod controllerMethods[] = {
    method<"ControllerManager", "SetDelegate", setControllerDelegate>("SetDelegate(delegate)"),
    method<"ControllerManager", "StartDiscoveryController", [](ControllerManager& m) { m.startDiscoveryController(); }>(
        "StartDiscoveryController"),
    method<"ControllerManager", "ModifyKeyboardKeyCodeMap", modifyKeyCodeMap>("ModifyKeyboardKeyCodeMap(codes)"),
};

ScriptType cControllerManager{
    .name = "CControllerManager",
    .wraps = &scriptTypeOf<ControllerManager>,
    .methods = controllerMethods,
    .creator = plainCreator<ControllerManager>,
};

}  // namespace engine
