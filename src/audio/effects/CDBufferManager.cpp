#include "audio/effects/CDBufferManager.h"

#include "audio/consoleLog.h"
#include "audio/effects/CDSoundEngine.h"

namespace engine {

int CDBufferManager::bufferForFile(const std::string& path, bool create) {
    if (const auto found = _loadedBuffers.find(path); found != _loadedBuffers.end()) return found->second;
    if (!create) return NO_BUFFER;

    const int id = takeId();
    if (!_engine.loadBuffer(id, path)) {
        _freedBuffers.push_back(id);
        return NO_BUFFER;
    }
    consoleLog("Audio::CDBufferManager buffer loaded %i %s", id, path.c_str());
    _loadedBuffers.emplace(path, id);
    return id;
}

int CDBufferManager::takeId() {
    if (_freedBuffers.empty()) {
        consoleLog("Audio::CDBufferManager generating new buffer id %i", _nextBufferId);
        return _nextBufferId++;
    }
    const int id = _freedBuffers.back();
    _freedBuffers.pop_back();
    consoleLog("Audio::CDBufferManager reusing buffer id %i", id);
    return id;
}

void CDBufferManager::releaseBufferForFile(const std::string& path) {
    const auto entry = _loadedBuffers.extract(path);
    if (!entry) return;
    _engine.unloadBuffer(entry.mapped());
    _freedBuffers.push_back(entry.mapped());
}

void CDBufferManager::removeUnusedBuffersAndSources() {
    std::erase_if(_loadedBuffers, [this](const auto& entry) {
        if (!_engine.removeUnusedSounds(entry.second)) return false;
        _freedBuffers.push_back(entry.second);
        return true;
    });
}

}  // namespace engine
