#include "audio/banks/WWISE_CB_STRUCT.h"

#include "audio/banks/WwiseEngine.h"
#include "base/log.h"
#include "script/PythonHold.h"
#include "script/py.h"

namespace engine::wwise {

WWISE_CB_STRUCT::WWISE_CB_STRUCT(PyObject* callback, PyObject* extra)
    : _callback(callback), _extra(extra), _target(callback) {
    const PythonHold hold;
    Py_XINCREF(_extra);
    if (callback && PyMethod_Check(callback)) _methodName = PyEval_GetFuncName(callback);
}

WWISE_CB_STRUCT::~WWISE_CB_STRUCT() {
    if (WwiseEngine::debugMode) log("~WWISE_CB_STRUCT=%p;%s;", _target, _methodName.c_str());
    const PythonHold hold;
    Py_XDECREF(_extra);
}

void WWISE_CB_STRUCT::call(uint32_t subject, uint32_t outcome) const {
    if (_extra) {
        _callback.call("(OI)", _extra, outcome);
    } else {
        _callback.call("(II)", subject, outcome);
    }
}

}  // namespace engine::wwise
