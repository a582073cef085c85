#include "script/ScriptModule.h"

namespace engine {

PyObject* makeScriptModule(const char* name, std::span<const ScriptMethod> functions) {
    return Py_InitModule(name, makeMethodTable(functions));
}

}  // namespace engine
