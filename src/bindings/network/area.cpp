#include "bindings/ScriptArea.h"
#include "bindings/network/linkBindings.h"
#include "script/scriptErrors.h"

namespace engine {

extern ScriptType cDownloader;
extern ScriptType cHttpRequestObject;

static void makeModules() {
    makeNetModule();
    ReportPyError();
    makeImNetModule();
}

ScriptArea networkArea() {
    static constexpr ScriptType* types[] = {&cDownloader, &cHttpRequestObject};
    return {.types = types, .makeModules = makeModules};
}

}  // namespace engine
