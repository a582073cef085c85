#include "services/plugins/PluginAdapter.h"

#include <dlfcn.h>

#include <algorithm>
#include <cstdarg>
#include <cstdio>

#include "base/Scheduler.h"
#include "base/StringUtils.h"
#include "base/log.h"
#include "platform/Host.h"

namespace engine::plugin {

static uintptr_t lastNumber = 0;
/// Never destroyed: scripts may hold plug-ins until the process ends.
static auto& adapters = *new std::map<uintptr_t, PluginAdapter*>;

/// Nothing else may become part of the path.
static bool isClassName(const std::string& name) {
    return std::ranges::all_of(name, [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= '0' && letter <= '9') || letter == '_';
    });
}

std::string PluginAdapter::Library::load(const std::string& className) {
    if (!isClassName(className)) return "A class is named with letters, digits and \"_\" only.";
    // Never closed: its threads may outlive its objects.
    void* library = dlopen((host::bundleFolder() + "/Contents/PlugIns/" + className + ".so").c_str(), RTLD_NOW);
    const auto find = [library]<typename Function>(Function& function, const char* name) {
        function = reinterpret_cast<Function>(dlsym(library, name));
        return function != nullptr;
    };
    if (library && find(create, "adapter_create") && find(conforms, "adapter_conforms") &&
        find(responds, "adapter_responds") && find(perform, "adapter_perform") && find(release, "adapter_release")) {
        return "";
    }
    const char* error = dlerror();
    return error ? error : "A function of its library is null.";
}

std::unique_ptr<PluginAdapter> PluginAdapter::create(const std::string& className) {
    Library library;
    if (const std::string error = library.load(className); !error.empty()) {
        log("Unable to load class '%s'. %s", className.c_str(), error.c_str());
        return nullptr;
    }
    std::unique_ptr<PluginAdapter> adapter(new PluginAdapter(library));
    return adapter->_object ? std::move(adapter) : nullptr;
}

PluginAdapter::PluginAdapter(const Library& library) : _library(library), _number(++lastNumber) {
    adapters[_number] = this;
    _object = _library.create(report, reinterpret_cast<void*>(_number));
}

PluginAdapter::~PluginAdapter() {
    adapters.erase(_number);
    if (_object) _library.release(_object);
}

std::string PluginAdapter::perform(const std::string& selector, const PluginParams& arguments) const {
    const PluginParam array = PluginParam::arrayOf(arguments);  // The answer may lie in it.
    const char* answer = _library.perform(_object, selector.c_str(), array.json().c_str());
    return answer ? answer : "";
}

void PluginAdapter::report(void* number, const char* result, const char* arguments) {
    const auto copy = [](const char* text) { return std::string(text ? text : ""); };
    Scheduler::getMain()->performFunctionInMainThread([number, result = copy(result), arguments = copy(arguments)] {
        const auto found = adapters.find(reinterpret_cast<uintptr_t>(number));
        if (found != adapters.end() && found->second->_receiver) found->second->_receiver(result, arguments);
    });
}

void PluginAdapter::log(const char* format, ...) {
    va_list values;
    va_start(values, format);
    const std::string message = StringUtils::formatList(format, values).substr(0, 255);
    va_end(values);
    std::fputs("Engine: ", stdout);
    engine::log("%s", message.c_str());
}

}  // namespace engine::plugin
