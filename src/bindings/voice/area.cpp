#include "bindings/ScriptArea.h"

#include "script/ScriptModule.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cSpeechEngine;

static void makeSpeechModule() {
    if (PyObject* module = makeScriptModule("C_speech", {})) cSpeechEngine.addTo(module, "CSpeechEngine");
}

ScriptArea voiceArea() {
    return {.makeModules = makeSpeechModule};
}

}  // namespace engine
