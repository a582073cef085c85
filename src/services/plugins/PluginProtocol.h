#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "services/plugins/PluginAdapter.h"

namespace engine::plugin {

/// What all plug-ins share: requests go to an adapter that the game brings, and its reports come back to the scripts'
/// listeners. Main thread only.
class PluginProtocol : public Ref {
public:
    ~PluginProtocol() override;
    /// Every plug-in there is, the oldest first.
    static std::vector<RefPtr<PluginProtocol>> all();

    /// Without an adapter every request only leaves a log line.
    void bind(std::unique_ptr<PluginAdapter> adapter, const std::string& className);
    const char* getName() const { return _name.c_str(); }

    std::string getPluginVersion() const;
    std::string getSDKVersion() const;
    void setDebugMode(bool debug) const;
    void configDeveloperInfo(const StringMap& info) const { send("configDeveloperInfo:", {info}); }

    // Any other function of the adapter. One parameter is passed as it is, several as "Param1", "Param2" ... of one
    // dictionary. An answer that is missing, or of another type, reads as empty or 0.
    /// Gives the answer as JSON.
    std::string callFuncWithParam(const std::string& function, const PluginParams& parameters = {}) const;
    std::string callStringFuncWithParam(const std::string& function, const PluginParams& parameters = {}) const;
    int callIntFuncWithParam(const std::string& function, const PluginParams& parameters = {}) const;
    bool callBoolFuncWithParam(const std::string& function, const PluginParams& parameters = {}) const;
    float callFloatFuncWithParam(const std::string& function, const PluginParams& parameters = {}) const;

protected:
    explicit PluginProtocol(const char* contract);

    /// A request of the contract; false when the adapter didn't get it.
    bool send(const char* selector, const PluginParams& arguments = {}) const;
    /// Puts a question of the contract, without a log line when there is nobody to answer.
    bool affirms(const char* selector, const PluginParams& arguments) const;

    /// False for an unknown result, and for a tuple that doesn't fit it.
    virtual bool takeResult(const std::string& /*result*/, PyObject* /*arguments*/) { return false; }
    /// The scripts have ended.
    virtual void forgetScripts() {}

private:
    // These log when the answer is no.
    bool isBound() const;
    bool knows(const std::string& selector, const std::string& shownAs) const;

    void onReport(const std::string& result, const std::string& arguments);

    const char* const _contract;
    std::string _name;
    std::unique_ptr<PluginAdapter> _adapter;
};

}  // namespace engine::plugin
