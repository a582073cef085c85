#pragma once

#include <bit>

#include "map/Cell.h"
#include "script/ScriptType.h"
#include "script/scriptErrors.h"

// What the two types of "C_map" share. Many of their methods don't raise an error for wrong arguments, but give a fixed
// answer.

namespace engine {

template <>
struct ScriptValueParts<Cell> : PartsInOrder<Cell, int, 2> {
    static std::array<int, 2> split(Cell cell) { return {cell.x, cell.y}; }
};

/// Scripts name a camera by the number of its bit.
inline int cameraMaskOf(int number) {
    return static_cast<int>(1u << (number & 31));
}
/// 9 for a mask without any of the cameras' bits.
inline int cameraNumberOf(int mask) {
    return std::countr_zero(static_cast<unsigned>(mask) | 1u << 9);
}

// Answers to wrong arguments, while their error is pending.
inline PyObject* logAndNone() {
    ReportPyError();
    Py_RETURN_NONE;
}
inline PyObject* logAndFalse() {
    ReportPyError();
    Py_RETURN_FALSE;
}
inline PyObject* logAndZero() {
    ReportPyError();
    return toScript(0);
}

template <typename Entry, PyObject* (*Answer)()>
PyObject* answering(PyObject* self, PyObject* arguments, PyObject* keywords) {
    PyObject* result = Entry::keyed(self, arguments, keywords);
    return result ? result : Answer();
}

/// A method of this entry that gives the answer in place of an error. It counts its arguments itself: the interpreter
/// would raise.
template <typename Entry, PyObject* (*Answer)() = logAndNone, typename... Keywords>
constexpr ScriptMethod forgiving(const char* name, Keywords... keywords) {
    return {.signature = {name, {keywords...}},
            .keyed = answering<Entry, Answer>,
            .flags = METH_VARARGS | METH_KEYWORDS,
            .home = &Entry::signature};
}

}  // namespace engine
