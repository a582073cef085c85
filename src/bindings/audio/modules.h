#pragma once

namespace engine {

// An error stays pending.
void makeAudioModule();
void makeWwiseModule();

}  // namespace engine
