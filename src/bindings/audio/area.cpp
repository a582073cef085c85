#include "bindings/ScriptArea.h"

#include "bindings/audio/modules.h"
#include "script/scriptErrors.h"

namespace engine {

ScriptArea audioArea() {
    return {.makeModules = [] {
        makeAudioModule();
        ReportPyError();
        makeWwiseModule();
    }};
}

}  // namespace engine
