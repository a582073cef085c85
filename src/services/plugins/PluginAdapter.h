#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "services/plugins/PluginParam.h"
#include "services/plugins/adapter.h"

namespace engine::plugin {

/// An object that a library of the game has made, behind the functions of adapter.h. Main thread only.
class PluginAdapter {
public:
    using Receiver = std::function<void(const std::string& result, const std::string& arguments)>;

    /// From "Contents/PlugIns/NAME.so"; null, with a log line, when there is no such class.
    static std::unique_ptr<PluginAdapter> create(const std::string& className);
    ~PluginAdapter();
    PluginAdapter(const PluginAdapter&) = delete;
    PluginAdapter& operator=(const PluginAdapter&) = delete;

    /// The plug-ins' log.
    static void log(const char* format, ...) __attribute__((format(printf, 1, 2)));

    /// Gets the reports in their order, from the main thread's queue.
    void setReceiver(Receiver receiver) { _receiver = std::move(receiver); }
    bool conforms(const char* contract) const { return _library.conforms(_object, contract); }
    bool responds(const std::string& selector) const { return _library.responds(_object, selector.c_str()); }
    /// The answer as JSON; empty when there is none.
    std::string perform(const std::string& selector, const PluginParams& arguments) const;

private:
    struct Library {
        decltype(&adapter_create) create = nullptr;
        decltype(&adapter_conforms) conforms = nullptr;
        decltype(&adapter_responds) responds = nullptr;
        decltype(&adapter_perform) perform = nullptr;
        decltype(&adapter_release) release = nullptr;

        /// Gives why it can't be used; empty when it can.
        std::string load(const std::string& className);
    };

    explicit PluginAdapter(const Library& library);
    static void report(void* number, const char* result, const char* arguments);

    const Library _library;
    /// What the library knows this by. Unlike an address it is never used again, so a late report finds nobody.
    const uintptr_t _number;
    void* _object = nullptr;
    Receiver _receiver;
};

}  // namespace engine::plugin
