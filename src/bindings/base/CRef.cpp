#include "scene/Node.h"
#include "script/ScriptType.h"

namespace engine {

// Unlike all other methods, these answer quietly when the object is gone.
static PyObject* getID(PyObject* self, PyObject*) {
    const Ref* object = PyWrapper::enter(self).object;
    return toScript(object ? object->getObjectId() : 0);
}

static PyObject* getResState(PyObject* self, PyObject*) {
    const Ref* object = PyWrapper::enter(self).object;
    return toScript(object ? object->getResState() : 0);
}

/// The script gives its object up: a node leaves the scene for good.
static void destroyNode(Ref& object) {
    auto* node = dynamic_cast<Node*>(&object);
    if (!node) return;
    if (Node* parent = node->getParent()) {
        if (!parent->isPendingDelete()) parent->destroyChild(node);
    } else if (!node->isDestroyed()) {
        node->destroy();
    }
}
void (*destroyScriptObject)(Ref& object) = destroyNode;

static PyObject* destroy(PyObject* self, PyObject*) {
    PyWrapper::enter(self).destroy();
    Py_RETURN_NONE;
}

static PyObject* entrust(PyObject* self, PyObject* arguments, PyObject* keywords) {
    static const char* names[] = {"trusted", nullptr};
    unsigned char trusted = 1;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "|B", const_cast<char**>(names), &trusted)) return nullptr;
    PyWrapper::enter(self).entrusted = trusted;
    Py_RETURN_NONE;
}

static PyObject* enableAsync(PyObject* self, PyObject* arguments, PyObject* keywords) {
    static const char* names[] = {"", "callbackParam", nullptr};
    unsigned char enabled = 0;
    PyObject* parameter = nullptr;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "B|O", const_cast<char**>(names), &enabled, &parameter)) {
        return nullptr;
    }
    if (Ref* object = PyWrapper::enter(self).object) object->setAsyncCallback(enabled, parameter);
    Py_RETURN_NONE;
}

static constexpr ScriptMethod refMethods[] = {
    plainMethod("GetID", getID, METH_NOARGS),
    plainMethod("EnableAsync(enabled, callbackParam=None)", enableAsync)
        .about(
            "What it loads then comes in the background; its own OnAsyncDone(callbackParam) hears when it is ready."),
    plainMethod("GetResState", getResState, METH_NOARGS).about("0 loading, 2 ready, 3 failed."),
    plainMethod("Entrust(trusted=1)", entrust).about("It then stays in its scene without a variable that names it."),
    plainMethod("Destroy", destroy, METH_NOARGS).about("Takes a node out of its scene."),
};

ScriptType cRef{.name = "CRef", .methods = refMethods, .ancestor = nullptr};

}  // namespace engine
