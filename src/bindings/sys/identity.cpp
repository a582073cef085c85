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
    function<[](const char*) {}>("SetUniqueIdentifierURL(url)"),
    function<[](PyObject*) {}>("GetUniqueIdentifier(callback)"),
    function<[](AnyArguments) {}>("ClearUniqueIdentifier"),
    function<[](bool) {}>("EnableFBAnalysis(enabled)"),
    function<[](bool) {}>("EnableIdleSleep(enabled)"),

    function<refuseQuery>("GooglePlayQuery(callback, products)"),
    function<refuseConsumption>("GooglePlayConsume(callback, purchases)"),
    function<refuseQuery>("GetSkuDetails(callback, products)"),
    function<refuseShop>("GetAdvertisingId(callback)"),
    function<[](PyObject* callback, const char*, const char*) {
        if (PyFunction_Check(callback)) refuseShop(callback);
    }>("RequestUrlsFromGooglePlay(callback, text1, text2)"),
};

std::span<const ScriptMethod> identityFunctions() {
    return identityMethods;
}

}  // namespace engine
