#include "support/Microphone.h"

#include "support/GameRun.h"

Microphone::Microphone(GameRun& game, int hertz)
    : SoundServer(game, {"module-null-sink sink_name=mic rate=8000 channels=1 norewinds=1",
                         "module-sine sink=mic frequency=" + std::to_string(hertz)}) {
    game.environment("PULSE_SOURCE", "mic.monitor");
}
