#include "script/ScriptModule.h"

#include <vector>

namespace engine {

PyObject* makeScriptModule(const char* name, std::span<const ScriptMethod> functions) {
    auto* table = new std::vector<PyMethodDef>;  // The module uses it as long as the process lives.
    for (const ScriptMethod& function : functions) table->push_back(function.define());
    table->push_back({});
    return Py_InitModule(name, table->data());
}

}  // namespace engine
