#include "bindings/sys/sysFunctions.h"

// Identifiers and shops that only hand devices have. Their shops answer at once.

namespace engine {

static void refuseShop(PyObject* callback) {
    answerNow(callback, "(Bs)", 0, "not support");
}

static PyObject* refuseConsumption(PyObject* callback, PyObject* purchases) {
    const PyOwned list = openSequence(purchases, true);
    if (!list) return nullptr;
    for (Py_ssize_t i = 0; i < PySequence_Fast_GET_SIZE(list.get()); ++i) {
        const char *product, *token;
        if (!PyArg_Parse(PySequence_Fast_GET_ITEM(list.get(), i), "(ss)", &product, &token)) return nullptr;
    }
    refuseShop(callback);
    Py_RETURN_NONE;
}

static void refuseQuery(PyObject* callback, const std::vector<std::string>&) {
    refuseShop(callback);
}

static constexpr ScriptMethod identityMethods[] = {
    function<[] { return ""; }>("GetIdentifierForVendor"),
    function<[] { return ""; }>("GetIDFA"),
    function<[](const char*) {}>("SetUniqueIdentifierURL"),
    function<[](PyObject*) {}>("GetUniqueIdentifier"),
    function<[](AnyArguments) {}>("ClearUniqueIdentifier"),
    function<[](bool) {}>("EnableFBAnalysis"),
    function<[](bool) {}>("EnableIdleSleep"),

    function<refuseQuery>("GooglePlayQuery"),
    function<refuseConsumption>("GooglePlayConsume"),
    function<refuseQuery>("GetSkuDetails"),
    function<refuseShop>("GetAdvertisingId"),
    function<[](PyObject* callback, const char*, const char*) {
        if (PyFunction_Check(callback)) refuseShop(callback);
    }>("RequestUrlsFromGooglePlay"),
};

std::span<const ScriptMethod> identityFunctions() {
    return identityMethods;
}

}  // namespace engine
