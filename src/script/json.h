#pragma once

#include <string>
#include <string_view>

#include "base/Ref.h"

// JSON texts and Python values. The interpreter must be held.

namespace engine {

/// How writeJson writes what JSON leaves open.
struct JsonStyle {
    /// Other characters as escapes.
    bool onlyAscii = false;
    bool escapeSlashes = false;
    /// "<", ">" and "&" as escapes too, for texts that go into a web page.
    bool escapeHtml = false;
    bool sortKeys = false;
    /// Spaces for each level; 0 puts all into one line.
    int indent = 0;
    /// Decimals of floats; below 0 as many as it takes to read the same value again.
    int decimals = -1;
    /// For the engine's own peers: 1 and 0 for truth values, and always as many decimals.
    bool plainNumbers = false;
};

/// A new string object; null with an error set when some value has no JSON form.
PyObject* writeJson(PyObject* value, const JsonStyle& style);
/// A new object, whose texts are unicode objects or strings in UTF-8; null with a ValueError set for a broken text.
PyObject* readJson(std::string_view json, bool asUnicode);

// For engine code, which wants no Python errors: they are logged.

/// Empty when the value has no JSON form.
std::string pythonToJsonString(PyObject* value);
/// A new dictionary or list with its texts as strings; null for any other JSON.
PyObject* stringToPythonDict(const std::string& json);

}  // namespace engine
