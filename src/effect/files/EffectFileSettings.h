#pragma once

#include <string>

namespace engine {

/// What reading a file depends on besides its text. Workers get a copy from the main thread.
struct EffectFileSettings {
    /// Names inside files lie under it; empty, or with a "/" at the end.
    std::string root;
    std::string textureExtension = ".png";
    /// Seconds.
    float frameInterval = 1 / 60.0f;

    /// Main thread only.
    static EffectFileSettings current();
};

}  // namespace engine
