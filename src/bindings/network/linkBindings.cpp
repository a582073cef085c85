#include "bindings/network/linkBindings.h"

#include "base/log.h"

namespace engine {

void attachLink(PyObject* self, const RefPtr<ServerLink>& link) {
    PyWrapper& wrapper = PyWrapper::enter(self);
    wrapper.unlink();
    wrapper.link(link);
    const PyOwned handler(PyObject_GetAttrString(self, "OnServerCmd"));
    if (!handler) return PyErr_Clear();
    link->setCommandHandler(ScriptCallback::keeping(handler.get()));
}

void connectLinkAsync(ServerLink& link, const char* host, int port, int timeOut, PyObject* callback,
                      const char* refusal) {
    if (!PyCallable_Check(callback))
        return log("%s The callback must be a function, not %s", refusal, Py_TYPE(callback)->tp_name);
    link.ConnectAsync(host, port, timeOut, ScriptCallback(callback));
}

}  // namespace engine
