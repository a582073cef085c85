#pragma once

#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <span>
#include <unordered_map>

#include "audio/banks/BankLibrary.h"
#include "audio/banks/BankVoice.h"
#include "audio/banks/Listeners.h"

namespace engine::wwise {

struct AuxSend {
    Id bus = 0;
    float share = 0;
};

/// Plays the events of the loaded banks on the game's objects. Stopping and suspending act at once; all else, the start
/// of a sound too, is heard from the next `update` on, which visits only the sounds that play. Main thread only.
class BankPlayer {
public:
    /// The library outlives it. The context is null on a machine without sound.
    BankPlayer(BankLibrary& library, AudioContext context);
    ~BankPlayer();

    void update(float seconds);
    const AudioContext& context() const { return _context; }
    /// The loops play again there; other sounds have ended with their device. The library has moved before.
    void moveTo(AudioContext context);

    // Objects. What plays on one goes on when it is unregistered.
    Result registerObject(ObjectId object);
    Result unregisterObject(ObjectId object);
    Result setPositions(ObjectId object, std::vector<Vec3> positions);
    Result setActiveListeners(ObjectId object, uint32_t mask);
    Result setSwitch(ObjectId object, Id group, Id value);
    Result setOutputVolume(ObjectId object, float volume);
    /// The first two count.
    Result setAuxSends(ObjectId object, std::span<const AuxSend> sends);
    Listeners& listeners() { return _listeners; }

    /// 0 when it can't be played. `whenEnded` is called once all its sounds are over, in the midst of the player's work
    /// (of this very call when there are none): it must only take note.
    PlayingId postEvent(Id event, ObjectId object, std::function<void()> whenEnded = {});
    /// To a fraction of the event's longest sound.
    Result seek(Id event, ObjectId object, float fraction);
    void stop(PlayingId playing, float fadeSeconds);
    void stopAll(ObjectId object);

    Result setParameter(Id parameter, float value, ObjectId object);
    Result setParameterOfPosting(Id parameter, float value, PlayingId playing);
    Result resetParameter(Id parameter, ObjectId object);
    Result setState(Id group, Id value);

    /// Nothing is heard until `wakeUp`; the sounds pause or run on.
    Result suspend(bool runOn);
    Result wakeUp();

private:
    using Parameters = std::unordered_map<Id, float>;
    using Choices = std::unordered_map<Id, Id>;  // The value of each group.

    struct GameObject {
        ObjectId id = NO_OBJECT;
        std::vector<Vec3> positions{Vec3()};
        uint32_t listenerMask = 1;
        float volume = 1;
        Choices switches;
        Parameters parameters;
        std::array<AuxSend, BankVoice::SENDS> sends;
    };
    /// One call of postEvent. Its sounds hold it, so it ends with the last of them.
    struct Posting {
        ~Posting();

        PlayingId id = 0;
        Id event = 0;
        std::shared_ptr<const BankLibrary::LoadedBank> bank;
        std::shared_ptr<const GameObject> object;
        float longestSound = 0;
        Parameters parameters;
        std::function<void()> whenEnded;
    };
    struct Sound {
        Sound(std::shared_ptr<Posting> posting, const SoundBank::Play& play);

        std::shared_ptr<Posting> posting;
        const SoundBank::Play& play;     // In the posting's bank.
        std::optional<BankVoice> voice;  // Always there, but for the way to another device.
        float fade = 1;
        float fadePerSecond = 0;
    };

    /// The one that stands for the global values too.
    std::shared_ptr<GameObject> findObjectOrGlobal(ObjectId object) const;
    template <typename Change>
    Result changeObject(ObjectId object, Change change);
    template <typename Predicate>
    void stopSounds(Predicate isMeant);

    void start(const std::shared_ptr<Posting>& posting, const SoundBank::Play& play);
    void setAudible(bool audible);
    void applySettings(Sound& sound);
    float parameterValue(const Posting& posting, Id parameter) const;
    float factor(const Posting& posting, const std::vector<SoundBank::Curve>& curves) const;
    std::shared_ptr<Reverb> reverbOf(const AuxSend& send);
    void forgetWhatIsUnloaded();

    BankLibrary& _library;
    AudioContext _context;
    Listeners _listeners;
    std::unordered_map<ObjectId, std::shared_ptr<GameObject>> _objects;
    /// Follows listener 0; its parameters are the global ones.
    const std::shared_ptr<GameObject> _global = std::make_shared<GameObject>();
    Choices _states;
    /// Made when first sent to: each costs the mixer time. They stay, so that an echo outlasts its sound.
    std::unordered_map<Id, std::shared_ptr<Reverb>> _reverbs;
    std::list<Sound> _sounds;  // The oldest first.
    PlayingId _lastPlayingId = 0;
    bool _isAudible = true;
    bool _isPaused = false;
};

}  // namespace engine::wwise
