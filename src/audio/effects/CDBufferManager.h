#pragma once

#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

class CDSoundEngine;

/// Knows which file is in which of the engine's buffers, by the very text of its path, and uses freed ids again.
class CDBufferManager {
public:
    static constexpr int NO_BUFFER = -1;

    /// The engine outlives it.
    explicit CDBufferManager(CDSoundEngine& engine) : _engine(engine) {}

    /// With `create` a file that isn't loaded yet is loaded now.
    int bufferForFile(const std::string& path, bool create);
    void releaseBufferForFile(const std::string& path);
    /// Unloads all that doesn't play.
    void removeUnusedBuffersAndSources();

private:
    int takeId();

    CDSoundEngine& _engine;
    std::unordered_map<std::string, int> _loadedBuffers;
    std::vector<int> _freedBuffers;
    int _nextBufferId = 0;
};

}  // namespace engine
