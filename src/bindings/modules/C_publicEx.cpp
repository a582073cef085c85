#include "actions/CSignal.h"
#include "actions/updaters.h"
#include "bindings/modules/modules.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"
#include "script/scriptErrors.h"

// Signals and what they drive: a script connects updaters to a signal and runs it on a node like any other action.

namespace engine {

extern ScriptType cAction;
extern ScriptType cRectsPak;

static bool hasNumbers(const std::vector<float>& sequence, size_t count) {
    if (sequence.size() >= count) return true;
    PyErr_Format(PyExc_TypeError, "a sequence of %zu numbers is needed, not of %zu", count, sequence.size());
    return false;
}

// --- Signals ---

static Cubic* createCubic(const std::vector<float>& times, const std::vector<float>& a, const std::vector<float>& b,
                          const std::vector<float>& c, const std::vector<float>& d, float duration) {
    const size_t count = times.size();
    if (!hasNumbers(a, count) || !hasNumbers(b, count) || !hasNumbers(c, count) || !hasNumbers(d, count)) {
        return nullptr;
    }
    std::vector<Cubic::Key> keys;
    for (size_t i = 0; i < count; ++i) keys.push_back({times[i], a[i], b[i], c[i], d[i]});
    return makeAction<Cubic>(std::move(keys), duration);
}

static PyObject* connectUpdater(PyObject* self, PyObject* updater) {
    auto* signal = static_cast<CSignal*>(PyWrapper::enter(self).object);
    if (!signal) return PyErr_Format(PyExc_SystemError, "the signal has no engine object: it was never made");
    Ref* object = nullptr;
    if (!readObject(updater, object)) {
        refuseForeignObject(updater, nullptr);
    } else if (auto* protocol = dynamic_cast<ActionUpdateProtocol*>(object)) {
        signal->connect(protocol);
        Py_RETURN_NONE;
    } else {
        refuseMissingObject();
    }
    return nullptr;
}

static PyObject* connectToCubic(PyObject* self, PyObject* arguments) {
    PyObject* updater;
    if (PyArg_ParseTuple(arguments, "O", &updater)) return connectUpdater(self, updater);
    ReportPyError();
    Py_RETURN_NONE;
}

static PyObject* connectToCall(PyObject* self, PyObject* arguments) {
    PyObject* updater;
    if (PyArg_ParseTuple(arguments, "O", &updater)) return connectUpdater(self, updater);
    ReportPyError();
    PyErr_SetString(PyExc_Exception, "Call_connect");
    return nullptr;
}

static constexpr ScriptMethod cubicMethods[] = {plainMethod("connect(updater)", connectToCubic, METH_VARARGS)};
static constexpr ScriptMethod callMethods[] = {plainMethod("connect(updater)", connectToCall, METH_VARARGS)};

static constexpr ScriptType signalType(const char* name, std::span<const ScriptMethod> methods,
                                       const ScriptCreator& creator) {
    return {
        .name = name,
        .methods = methods,
        .ancestor = &cAction,
        .creator = creator,
        .creationError = "PY_Cubic_Init",
        .entrusted = true,
    };
}

// --- Updaters ---

template <typename T, typename... Arguments>
static RefPtr<T> make(Arguments&&... arguments) {
    return RefPtr<T>::adopt(new T(std::forward<Arguments>(arguments)...));
}

static RefPtr<CColor> createColorUpdater(const std::vector<float>& from, const std::vector<float>& to) {
    if (!hasNumbers(from, 3) || !hasNumbers(to, 3)) return nullptr;
    return make<CColor>(Vec3(from[0], from[1], from[2]), Vec3(to[0], to[1], to[2]));
}

static RefPtr<CSetXY> createPosition(const std::vector<float>& from, const std::vector<float>& to) {
    if (!hasNumbers(from, 2) || !hasNumbers(to, 2)) return nullptr;
    return make<CSetXY>(Vec2(from[0], from[1]), Vec2(to[0], to[1]));
}

static RefPtr<CUpdateCallFunc> createCallFunc(PyObject* callable) {
    const ScriptCallback callback = ScriptCallback::keeping(callable);
    return callback ? make<CUpdateCallFunc>(callback) : nullptr;
}

/// Scripts only make them: they have no methods at all.
static constexpr ScriptType updaterType(const char* name, const char* creationError, const ScriptCreator& creator) {
    return {
        .name = name,
        .ancestor = nullptr,
        .creator = creator,
        .creationError = creationError,
        .entrusted = true,
    };
}
template <typename T>
static constexpr ScriptType rangeType(const char* name, const char* creationError) {
    return updaterType(name, creationError,
                       creator<[](float from, float to) { return make<T>(from, to); }>("(from, to)"));
}

// --- The module ---

static struct {
    const char* name;
    ScriptType type;
} types[] = {
    {"CActionCubic", signalType("CCubic", cubicMethods, creator<createCubic>("(times, a, b, c, d, seconds)"))},
    {"CActionCall", signalType("CCall", callMethods, creator<[] { return makeAction<Call>(); }>())},
    {"CUpdateColor", updaterType("CCColor", "PY_CColor_Init", creator<createColorUpdater>("(from, to)"))},
    {"CUpdateOpacity", rangeType<COpacity>("CCOpacity", "PY_COpacity_Init")},
    {"CUpdateRotate",
     updaterType("CCRotate", "PY_CRotate_Init",
                 creator<[](float base, float span) { return make<CRotate>(base, base + span); }>("(from, degrees)"))},
    {"CUpdateScaleX", rangeType<CScaleX>("CCScaleX", "PY_CScaleX_Init")},
    {"CUpdateScaleY", rangeType<CScaleY>("CCScaleY", "PY_CScaleY_Init")},
    {"CUpdateX", rangeType<CSetX>("CCSetX", "PY_CSetX_Init")},
    {"CUpdateXY", updaterType("CCSetXY", "PY_CSetXY_Init", creator<createPosition>("(from, to)"))},
    {"CUpdateY", rangeType<CSetY>("CCSetY", "PY_CSetY_Init")},
    {"CUpdateSkewX", rangeType<CSkewX>("CCSkewX", "PY_CSkewX_Init")},
    {"CUpdateSkewY", rangeType<CSkewY>("CCSkewY", "PY_CSkewY_Init")},
    {"CUpdateVisible",
     updaterType(
         "CCVisible", "PY_CVisible_Init",
         creator<[](PyObject* visible) { return make<CVisible>(PyObject_IsTrue(visible) != 0); }>("(visible)"))},
    {"CUpdateCallFunc",
     updaterType("CCUpdateCallFunc", "PY_CUpdateCallFunc_Init", creator<createCallFunc>("(callback)"))},
    {"CUpdateZOrder", rangeType<CSetZOrder>("CCSetZOrder", "PY_CSetZOrder_Init")},
};

void makePublicExModule() {
    PyObject* module = makeScriptModule("C_publicEx", {});
    if (!module) return;
    for (auto& [name, type] : types) type.addTo(module, name);
    cRectsPak.addTo(module);
}

}  // namespace engine
