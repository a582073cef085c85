#include "bindings/ScriptArea.h"

#include "script/ScriptModule.h"
#include "script/ScriptType.h"

namespace engine {

extern ScriptType cSpeechEngine;
extern ScriptType cSpeechHttpEngine;
extern ScriptType cVoiceRecognitionEngine;
void makeRealtimeSpeechModule();

static void makeVoiceModules() {
    if (PyObject* module = makeScriptModule("C_speech", {})) {
        cSpeechEngine.addTo(module, "CSpeechEngine");
        cSpeechHttpEngine.addTo(module, "CSpeechHttpEngine");
        cVoiceRecognitionEngine.addTo(module, "CVoiceRecognitionEngine");
    }
    makeRealtimeSpeechModule();
}

ScriptArea voiceArea() {
    return {.makeModules = makeVoiceModules};
}

}  // namespace engine
