#include "bindings/ScriptArea.h"
#include "bindings/network/linkBindings.h"
#include "script/scriptErrors.h"

namespace engine {

extern ScriptType cDownloader;
extern ScriptType cHttpRequestObject;

static void makeNetworkModules() {
    makeNetModule();
    ReportPyError();
    makeImNetModule();
}

ScriptArea networkArea() {
    static constexpr ScriptType* types[] = {&cDownloader, &cHttpRequestObject};
    return {.types = types, .makeModules = makeNetworkModules};
}

}  // namespace engine
