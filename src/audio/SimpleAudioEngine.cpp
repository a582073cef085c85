#include "audio/SimpleAudioEngine.h"

#include <algorithm>

#include "audio/consoleLog.h"
#include "files/FileUtils.h"
#include "scene/Director.h"

namespace engine {

static constexpr int defaultGroup = 0;

static std::string fullPath(const std::string& name) {
    return FileUtils::getInstance()->fullPathForFilename(name);
}

/// What is no number becomes 1.
static float clampedVolume(float volume) {
    return std::max(0.0f, std::min(1.0f, volume));
}

SimpleAudioEngine* SimpleAudioEngine::getInstance() {
    static SimpleAudioEngine* const instance = [] {
        Director::addResetStep(ResetStep::SOUND, end);
        return new SimpleAudioEngine;
    }();
    return instance;
}

void SimpleAudioEngine::end() {
    CDAudioManager::end();
}

void SimpleAudioEngine::preloadBackgroundMusic(const std::string& name) {
    music().load(fullPath(name));
}

void SimpleAudioEngine::playBackgroundMusic(const std::string& name, bool loop) {
    manager().playBackgroundMusic(fullPath(name), loop);
}

void SimpleAudioEngine::setBackgroundMusicVolume(float volume) {
    music().setVolume(clampedVolume(volume));
}

void SimpleAudioEngine::setEffectsVolume(float volume) {
    effects().setMasterGain(clampedVolume(volume));
}

CDBufferManager& SimpleAudioEngine::buffers() {
    if (_engineOfBuffers.expired()) {
        _engineOfBuffers = effects().weak_from_this();
        _buffers.emplace(effects());
    }
    return *_buffers;
}

/// A packed file is loaded under its bare name. Asking for that first spares each play a vain search of the disk.
std::string SimpleAudioEngine::effectPath(const std::string& name) {
    return buffers().bufferForFile(name, false) != CDBufferManager::NO_BUFFER ? name : fullPath(name);
}

unsigned SimpleAudioEngine::playEffect(const std::string& name, bool loop, float pitch, float pan, float gain) {
    return effects().playSound(buffers().bufferForFile(effectPath(name), true), defaultGroup, pitch, pan, gain, loop);
}

void SimpleAudioEngine::preloadEffect(const std::string& name) {
    const std::string path = effectPath(name);
    if (buffers().bufferForFile(path, true) != CDBufferManager::NO_BUFFER) return;
    consoleLog("Audio::SimpleAudioEngine sound failed to preload %s", path.c_str());
}

void SimpleAudioEngine::unloadEffect(const std::string& name) {
    const std::string path = effectPath(name);
    consoleLog("Audio::SimpleAudioEngine unloadedEffect %s", path.c_str());
    buffers().releaseBufferForFile(path);
}

void SimpleAudioEngine::removeUnusedEffects() {
    consoleLog("Audio::SimpleAudioEngine removeUnusedEffects");
    buffers().removeUnusedBuffersAndSources();
}

std::shared_ptr<CDSoundSource> SimpleAudioEngine::soundSourceForFile(const std::string& name) {
    const std::string path = effectPath(name);
    const int soundId = buffers().bufferForFile(path, true);
    if (soundId == CDBufferManager::NO_BUFFER) return nullptr;
    consoleLog("Audio::SimpleAudioEngine sound source created for %s", path.c_str());
    return effects().soundSourceForSound(soundId, defaultGroup);
}

}  // namespace engine
