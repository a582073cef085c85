#include "script/ScriptType.h"

#include <cstddef>
#include <vector>

#include "base/log.h"
#include "script/scriptCatalog.h"
#include "script/waitingFunctions.h"

namespace engine {

template <bool Entrusted>
static PyObject* WrapperNew(PyTypeObject* type, PyObject*, PyObject*) {
    return NewWrapperObject(type, Entrusted);
}

static int initialiseNothing(PyObject*, PyObject*, PyObject*) {
    return 0;
}

static PyObject* getAttributes(PyObject* self, void*) {
    PyObject*& attributes = reinterpret_cast<PyWrapper*>(self)->attributes;
    if (!attributes) attributes = PyDict_New();
    return PyOwned::share(attributes).take();
}

/// The interpreter adds none to a class derived from a type that has its own place for attributes.
static PyGetSetDef properties[] = {{const_cast<char*>("__dict__"), getAttributes, nullptr, nullptr, nullptr}, {}};

/// The type's own methods, then those of its ancestors: the interpreter keeps the first of a name.
static PyMethodDef* joinMethods(const ScriptType& type) {
    auto* table = new std::vector<PyMethodDef>;  // The interpreter uses it as long as the process lives.
    for (const ScriptType* from = &type; from; from = from->ancestor) {
        for (const ScriptMethod& method : from->methods) {
            table->push_back(method.define());
            if (method.isStatic) table->back().ml_flags |= METH_STATIC;
        }
    }
    table->push_back({});
    return table->data();
}

bool ScriptType::prepare() {
    if (python) return true;
    auto* type = new PyTypeObject();
    Py_REFCNT(type) = 1;
    type->tp_name = name;
    type->tp_doc = documentation;
    type->tp_basicsize = sizeof(PyWrapper);
    type->tp_dealloc = WrapperDealloc;
    type->tp_compare = WrapperCompare;
    type->tp_hash = WrapperHash;
    // Not known to the cycle collector: it would take nodes out of their scenes at odd times.
    type->tp_flags = Py_TPFLAGS_DEFAULT | Py_TPFLAGS_BASETYPE;
    type->tp_traverse = WrapperTraverse;
    type->tp_clear = WrapperClear;
    type->tp_weaklistoffset = offsetof(PyWrapper, weakReferences);
    type->tp_methods = joinMethods(*this);
    type->tp_getset = properties;
    type->tp_dictoffset = offsetof(PyWrapper, attributes);
    type->tp_init = creator.initialise ? creator.initialise : initialiseNothing;
    type->tp_new = entrusted ? WrapperNew<true> : WrapperNew<false>;
    if (creator.home) {
        creator.signature.name = name;
        creator.signature.creationError = creationError;
        *creator.home = &creator.signature;
    }
    if (PyType_Ready(type) < 0) return false;
    makeFunctionsWaitForTurn(type->tp_dict);
    python = type;
    if (wraps) *wraps = this;
    return true;
}

bool ScriptType::addTo(PyObject* module, const char* attribute) {
    if (!prepare()) return false;
    scriptCatalog()[PyModule_GetName(module)].types[attribute ? attribute : name] = this;
    Py_INCREF(python);
    return PyModule_AddObject(module, attribute ? attribute : name, reinterpret_cast<PyObject*>(python)) == 0;
}

}  // namespace engine
