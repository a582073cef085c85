#include "audio/AudioDevice.h"

#include "base/log.h"

namespace engine {

ALCcontext* AudioDevice::context(User user) {
    static AudioDevice output;
    const std::lock_guard lock(output._mutex);
    ALCcontext*& context = output._contexts[static_cast<size_t>(user)];
    if (context) return context;

    if (!output._device) output._device = alcOpenDevice(nullptr);
    // Without attributes: any would set the device up anew, and interrupt what the others play.
    if (output._device) context = alcCreateContext(output._device, nullptr);
    if (!context) log("Audio::AudioDevice - no sound output can be opened");
    return context;
}

bool AudioDevice::isConnected(ALCcontext* context) {
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(alcGetContextsDevice(context), ALC_CONNECTED, 1, &connected);
    return connected;
}

AudioDevice::~AudioDevice() {
    if (!_device) return;
    alcMakeContextCurrent(nullptr);
    for (ALCcontext* context : _contexts) {
        if (context) alcDestroyContext(context);
    }
    alcCloseDevice(_device);
}

}  // namespace engine
