#include "voice/messages/VoiceEngineFunctionInterface.h"

namespace engine {

static std::unique_ptr<VoiceEngineFunctionInterface> installed;

void setVoiceEngineFunctionInterface(std::unique_ptr<VoiceEngineFunctionInterface> backEnd) {
    installed = std::move(backEnd);
}

VoiceEngineFunctionInterface& getVoiceEngineFunctionInterface() {
    static VoiceEngineFunctionInterface defaultBackEnd;
    return installed ? *installed : defaultBackEnd;
}

bool isDefaultVoiceEngineFunctionInterface() {
    return !installed;
}

}  // namespace engine
