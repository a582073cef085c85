#pragma once

#include "script/ScriptCallback.h"
#include "services/plugins/PluginProtocol.h"

namespace engine::plugin {

/// Buys the game's goods through an outside shop. Of all these plug-ins, one has one purchase under way at most.
class PluginIAP : public PluginProtocol {
public:
    static constexpr const char* contract = "InterfaceIAP";

    PluginIAP() : PluginProtocol(contract) {}
    ~PluginIAP() override { endPurchase(); }

    void setResultListener(ScriptCallback listener) { _listeners.pay = std::move(listener); }
    void payForProduct(const StringMap& product);
    /// Fails at once: no adapter is asked.
    void getOrderId(ScriptCallback listener);
    void requestProducts(const std::vector<std::string>& ids, ScriptCallback listener);
    void restoreProducts(ScriptCallback forEach, ScriptCallback whenFinished, const std::string& userName);

    // The adapter's results.
    void onPayResult(int code, const char* message);
    void onGetOrderIdResult(bool success, const char* text);
    void onRequestProduct(bool success, PyObject* products);
    void onRestoreOneProduct(const char* id);
    void onRestoreAllFinished(bool success, const char* message);

private:
    /// Gives the product of this plug-in's purchase, if it had one.
    StringMap endPurchase();
    bool takeResult(const std::string& result, PyObject* arguments) override;
    void forgetScripts() override;

    /// Empty unless it is being paid for.
    StringMap _product;
    struct {
        ScriptCallback pay;
        ScriptCallback orderId;
        ScriptCallback products;
        ScriptCallback restoredOne;
        ScriptCallback restoredAll;
    } _listeners;
};

}  // namespace engine::plugin
