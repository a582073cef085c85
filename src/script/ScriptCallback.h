#pragma once

#include "base/Ref.h"

namespace engine {

/// What a script gave the engine to call later: a method, whose object may die meanwhile and is then not called any
/// more, or any other callable, which is kept alive. Main thread only; it takes the interpreter itself.
class ScriptCallback {
public:
    ScriptCallback() = default;
    /// Null, None and what can't be called give an empty one.
    explicit ScriptCallback(PyObject* callable);
    /// The method that the object has under this name when the call is made.
    ScriptCallback(PyObject* object, const char* method);
    /// Keeps a method's object alive too.
    static ScriptCallback keeping(PyObject* callable);
    ScriptCallback(const ScriptCallback& other);
    ScriptCallback(ScriptCallback&& other) noexcept;
    ScriptCallback& operator=(ScriptCallback other) noexcept;
    ~ScriptCallback();
    /// Do both call the same method of the same object, or the same callable?
    bool operator==(const ScriptCallback& other) const = default;

    /// Was one set? Its object may be gone since.
    explicit operator bool() const { return _target; }
    bool isAlive() const;

    /// `format` builds the argument tuple as Py_BuildValue does: "()", "(i)", "(Of)". False when nobody was there to be
    /// called or the call failed; errors are reported.
    bool call(const char* format, ...) const;
    /// These keep the script's answer; without a usable one `result` stays as it is.
    bool call(bool& result, const char* format, ...) const;
    bool call(int& result, const char* format, ...) const;

private:
    bool callWith(const char* resultFormat, void* result, const char* format, __builtin_va_list values) const;

    // The callable itself, or a weak reference to the method's object.
    PyObject* _target = nullptr;
    // Null for a callable; the method's name; or its function, when the object doesn't have it under the name.
    PyObject* _method = nullptr;
};

}  // namespace engine
