#include "bindings/sys/missing.h"
#include "bindings/sys/sysFunctions.h"

// Lists of files, downloaded one after another.

namespace engine {

static constexpr ScriptMethod functions[] = {
    missing<"DownLoadByQueue">,
    missing<"DownLoadByQueueBackground">,
};

std::span<const ScriptMethod> downloadFunctions() {
    return functions;
}

}  // namespace engine
