#include "services/plugins/PluginIAP.h"

#include <utility>

#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/scriptErrors.h"
#include "script/scriptResults.h"

namespace engine::plugin {

static bool isPaying = false;

void PluginIAP::payForProduct(const StringMap& product) {
    if (isPaying) return PluginAdapter::log("Now is paying");
    if (product.empty()) {
        onPayResult(1, "Product info error");
        return PluginAdapter::log("The product info is empty for %s!", getName());
    }
    if (!send("payForProduct:", {product})) return;
    isPaying = true;
    _product = product;
}

StringMap PluginIAP::endPurchase() {
    if (!_product.empty()) isPaying = false;
    return std::exchange(_product, {});
}

void PluginIAP::getOrderId(ScriptCallback listener) {
    _listeners.orderId = std::move(listener);
    onGetOrderIdResult(false, "ios plugin not support GetOrderId.");
}

void PluginIAP::requestProducts(const std::vector<std::string>& ids, ScriptCallback listener) {
    _listeners.products = std::move(listener);
    send("requestProducts:", {std::set(ids.begin(), ids.end())});
}

void PluginIAP::restoreProducts(ScriptCallback forEach, ScriptCallback whenFinished, const std::string& userName) {
    PluginAdapter::log("IAP:restoreProducts");
    _listeners.restoredAll = std::move(whenFinished);
    _listeners.restoredOne = std::move(forEach);
    send("restoreCompletedTransactionsWithAppUserName:", {userName});
}

void PluginIAP::forgetScripts() {
    _listeners = {};
    endPurchase();
}

// --- Results ---

bool PluginIAP::takeResult(const std::string& result, PyObject* arguments) {
    int number;
    const char* text;
    PyObject* object;
    if (result == "onPayResult" && PyArg_ParseTuple(arguments, "is", &number, &text)) {
        onPayResult(number, text);
    } else if (result == "onGetOrderIdResult" && PyArg_ParseTuple(arguments, "iz", &number, &text)) {
        onGetOrderIdResult(number, text);
    } else if (result == "onRequestProduct" && PyArg_ParseTuple(arguments, "iO", &number, &object)) {
        onRequestProduct(number, object);
    } else if (result == "onRestoreOneProduct" && PyArg_ParseTuple(arguments, "s", &text)) {
        onRestoreOneProduct(text);
    } else if (result == "onRestoreAllFinished" && PyArg_ParseTuple(arguments, "is", &number, &text)) {
        onRestoreAllFinished(number, text);
    } else {
        return false;
    }
    return true;
}

static PyOwned toDictionary(const StringMap& texts) {
    PyOwned dictionary(PyDict_New());
    for (const auto& [key, text] : texts) {
        const PyOwned value(toScript(text));
        if (!dictionary || !value || PyDict_SetItemString(dictionary.get(), key.c_str(), value.get()) != 0) return {};
    }
    return dictionary;
}

void PluginIAP::onPayResult(int code, const char* message) {
    const PythonHold hold;
    // Ended first: the listener may start the next purchase.
    const PyOwned product = toDictionary(endPurchase());
    if (!ReportPyError()) _listeners.pay.call("(isO)", code, message, product.get());
}

void PluginIAP::onGetOrderIdResult(bool success, const char* text) {
    _listeners.orderId.call("(Bz)", success, text);
}

void PluginIAP::onRequestProduct(bool success, PyObject* products) {
    _listeners.products.call("(BO)", success, products);
}

void PluginIAP::onRestoreOneProduct(const char* id) {
    PluginAdapter::log("IAP:onRestoreOneProduct");
    _listeners.restoredOne.call("(s)", id);
}

void PluginIAP::onRestoreAllFinished(bool success, const char* message) {
    PluginAdapter::log("IAP:onRestoreAllFinished");
    _listeners.restoredAll.call("(Bs)", success, message);
}

}  // namespace engine::plugin
