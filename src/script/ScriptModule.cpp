#include "script/ScriptModule.h"

#include "script/scriptCatalog.h"

namespace engine {

PyObject* makeScriptModule(const char* name, std::span<const ScriptMethod> functions) {
    scriptCatalog()[name].functions.push_back(functions);
    return Py_InitModule(name, makeMethodTable(functions));
}

}  // namespace engine
