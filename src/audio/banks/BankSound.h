#pragma once

#include <utility>

#include "audio/AudioDevice.h"
#include "audio/decoding/PcmData.h"

namespace engine::wwise {

/// A decoded sound of a bank, handed to the device. Without a context it stands for one and holds nothing.
class BankSound {
public:
    BankSound(AudioContext context, const PcmData& pcm) : _context(std::move(context)), _seconds(pcm.seconds()) {
        if (!_context) return;
        const AudioDevice::Scope scope(_context);
        alGenBuffers(1, &_buffer);
        alBufferData(_buffer, pcm.format(), pcm.bytes.data(), pcm.size(), pcm.rate);
    }
    ~BankSound() {
        if (!_context) return;
        const AudioDevice::Scope scope(_context);
        alDeleteBuffers(1, &_buffer);
    }
    BankSound(const BankSound&) = delete;
    BankSound& operator=(const BankSound&) = delete;

    ALuint buffer() const { return _buffer; }
    float seconds() const { return _seconds; }

private:
    const AudioContext _context;
    ALuint _buffer = 0;
    float _seconds;
};

}  // namespace engine::wwise
