#include <map>

#include "bindings/sys/sysFunctions.h"
#include "platform/Device.h"
#include "renderer/textures/Texture2D.h"
#include "script/PythonThread.h"

// Fonts that stand in for others, and the room that a text takes.

namespace engine {

static PyObject* setFontNameMap(PyObject* names) {
    PythonThread::waitForTurn();
    std::map<std::string, std::string> replacements;
    if (!PyDict_Check(names)) {
        PyErr_Format(PyExc_TypeError, "a dict of font names is needed, not %.50s", Py_TYPE(names)->tp_name);
        return nullptr;
    }
    PyObject *key, *value;
    for (Py_ssize_t at = 0; PyDict_Next(names, &at, &key, &value);) {
        const char *name, *replacement;
        if (!parseArgument(key, "s", &name) || !parseArgument(value, "s", &replacement)) return nullptr;
        replacements[name] = replacement;
    }
    Texture2D::getFontNameMap() = std::move(replacements);
    Py_RETURN_NONE;
}

static Size getTextSize(const char* text, const std::string& font, int size) {
    PythonThread::waitForTurn();
    const auto& names = Texture2D::getFontNameMap();
    const auto replacement = names.find(font);
    return Device::getTextSize(text, replacement == names.end() ? font : replacement->second, size);
}

static constexpr ScriptMethod fontMethods[] = {
    function<setFontNameMap>("SetFontNameMap(names)"),
    function<getTextSize>("GetTextSize(text, font, size)"),
};

std::span<const ScriptMethod> fontFunctions() {
    return fontMethods;
}

}  // namespace engine
