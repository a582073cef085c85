#include "bindings/modules/addTradToSimplDict.h"

#include "base/chineseVariants.h"
#include "script/py.h"
#include "script/scriptErrors.h"

namespace engine {

static bool addItem(PyObject* item, bool isUtf8) {
    unsigned traditional = 0;
    unsigned simplified = 0;
    if (isUtf8) {
        if (!item || !PyArg_Parse(item, "(II)", &traditional, &simplified)) return false;
    } else {
        const unsigned long codes = item ? PyLong_AsUnsignedLong(item) : 0;
        if (PyErr_Occurred()) return false;
        traditional = static_cast<unsigned>(codes >> 16);
        simplified = codes & 0xFFFF;
    }
    if (addTradToSimplPair(traditional, simplified, isUtf8)) return true;
    PyErr_Format(PyExc_ValueError, "no GBK codes: 0x%x, 0x%x", traditional, simplified);
    return false;
}

bool addTradToSimplDict(PyObject* list, bool isUtf8) {
    const Py_ssize_t count = PyList_Size(list);
    for (Py_ssize_t i = 0; i < count; ++i) {
        if (!addItem(PyList_GetItem(list, i), isUtf8)) break;
    }
    return !ReportPyError();
}

}  // namespace engine
