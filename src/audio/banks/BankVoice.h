#pragma once

#include <array>
#include <memory>
#include <utility>

#include "audio/banks/BankSound.h"
#include "audio/banks/Reverb.h"
#include "math/Vec3.h"

namespace engine::wwise {

/// One sound of a bank while it plays: a source, which is told only what has changed. Everything here needs the banks'
/// context in force.
class BankVoice {
public:
    static constexpr size_t SENDS = 2;

    BankVoice(std::shared_ptr<BankSound> sound, bool loop);
    ~BankVoice();
    BankVoice(const BankVoice&) = delete;
    BankVoice& operator=(const BankVoice&) = delete;

    ALuint source() const { return _source; }
    bool hasEnded() const;
    /// True once after it was made or paused: then it is for the caller to start the source.
    bool takeWaiting() { return std::exchange(_isWaiting, false); }
    void pause();
    /// A loop goes round; another sound ends when it isn't that long.
    void seek(float seconds);

    void setGain(float gain);
    void setPitch(float pitch);
    /// To the right, up and ahead of the listener; zero doesn't pan.
    void setDirection(const Vec3& direction);
    /// Null for none.
    void setSend(size_t index, const std::shared_ptr<Reverb>& reverb, float share);

private:
    struct Send {
        std::shared_ptr<Reverb> reverb;
        float share = 0;
    };

    const std::shared_ptr<BankSound> _sound;
    const bool _loop;
    ALuint _source = 0;
    bool _isWaiting = true;
    bool _isPastItsEnd = false;
    float _gain = 1;
    float _pitch = 1;
    Vec3 _direction;
    std::array<Send, SENDS> _sends;
};

}  // namespace engine::wwise
