#include "bindings/sprites/paletteNumbers.h"
#include "script/ScriptType.h"
#include "sprites/palettes/TColorManager.h"

namespace engine {

/// Wrong arguments are answered with -1, not with an exception.
static PyObject* addPalProject(PyObject* self, PyObject* arguments) {
    auto* manager = static_cast<TColorManager*>(PyWrapper::enter(self).object);
    if (!manager) return answerForDeadObject("TColorManager", "AddColor", self);
    const char *name, *key;
    PyObject* row;
    ArgumentCursor cursor{&row, &row + 1, nullptr};
    std::vector<int> numbers;
    if (!PyArg_ParseTuple(arguments, "ssO", &name, &key, &row) || !Argument<std::vector<int>>::read(cursor, numbers)) {
        PyErr_Clear();
        return toScript(-1);
    }
    const std::optional<TColorEntries> entries = toPaletteEntries(numbers, 255);
    return toScript(entries ? manager->addPalProject(name, key, *entries) : -1);
}

static constexpr ScriptMethod colorManagerMethods[] = {
    function<[] { return TColorManager::getInstance(); }>("GetInstance"),
    function<[] { TColorManager::destroyInstance(); }>("Destroy"),
    method<"TColorManager", "LoadPalProject",
           [](TColorManager& manager, const std::string& file) { return manager.loadPalProject(file); }>(
        "LoadPalProject(file)"),
    plainMethod("AddPalProject(name, key, numbers)", addPalProject, METH_VARARGS),
    method<"TColorManager", "SetShaderProgram",
           [](TColorManager& manager, const char* vertexSource, const char* fragmentSource) {
               return manager.setShaderProgram(vertexSource, fragmentSource);
           }>("SetShaderProgram(vertexSource, fragmentSource)"),
    method<"TColorManager", "UnloadPalProject",
           [](TColorManager& manager, const std::string& file) { return manager.unloadPalProject(file); }>(
        "UnloadPalProject(file)"),
    method<"TColorManager", "UnloadAllPalProjects",
           [](TColorManager& manager) { return manager.unloadAllPalProjects(); }>("UnloadAllPalProjects"),
};

extern ScriptType cTColorManager;
ScriptType cTColorManager{
    .name = "CTColorManager",
    .wraps = &scriptTypeOf<TColorManager>,
    .methods = colorManagerMethods,
};

}  // namespace engine
