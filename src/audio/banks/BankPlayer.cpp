#include "audio/banks/BankPlayer.h"

#include <algorithm>

namespace engine::wwise {

static constexpr size_t mostSounds = 64;

static bool allHold(const std::vector<SoundBank::Condition>& conditions, const std::unordered_map<Id, Id>& choices) {
    return std::ranges::all_of(conditions, [&choices](const SoundBank::Condition& condition) {
        const auto found = choices.find(condition.group);
        return found != choices.end() && found->second == condition.value;
    });
}

BankPlayer::Posting::~Posting() {
    if (whenEnded) whenEnded();
}

BankPlayer::Sound::Sound(std::shared_ptr<Posting> owner, const SoundBank::Play& play)
    : posting(std::move(owner)), play(play), voice(std::in_place, posting->bank->sounds[play.sound], play.loop) {}

BankPlayer::BankPlayer(BankLibrary& library, AudioContext context) : _library(library), _context(std::move(context)) {
    _library.onEventsGone = [this] { forgetWhatIsUnloaded(); };
    setAudible(true);  // The player before this one may have ended suspended.
}

BankPlayer::~BankPlayer() {
    _library.onEventsGone = nullptr;
    const AudioDevice::Scope scope(_context);
    _sounds.clear();
    _reverbs.clear();
}

void BankPlayer::setAudible(bool audible) {
    _isAudible = audible;
    if (!_context) return;
    const AudioDevice::Scope scope(_context);
    alListenerf(AL_GAIN, audible ? 1 : 0);
}

template <typename Predicate>
void BankPlayer::stopSounds(Predicate isMeant) {
    const AudioDevice::Scope scope(_context);
    _sounds.remove_if(isMeant);
}

void BankPlayer::forgetWhatIsUnloaded() {
    const AudioDevice::Scope scope(_context);
    stopSounds([](const Sound& sound) { return !sound.posting->bank->canPlay(sound.posting->event); });
    std::erase_if(_reverbs, [this](const auto& entry) { return !_library.busSeconds(entry.first); });
}

void BankPlayer::moveTo(AudioContext context) {
    stopSounds([](const Sound& sound) { return !sound.play.loop; });
    {
        const AudioDevice::Scope scope(_context);
        for (Sound& sound : _sounds) sound.voice.reset();
        _reverbs.clear();
    }
    _context = std::move(context);
    setAudible(_isAudible);
    const AudioDevice::Scope scope(_context);
    for (Sound& sound : _sounds) sound.voice.emplace(sound.posting->bank->sounds[sound.play.sound], sound.play.loop);
}

// --- A frame ---

void BankPlayer::update(float seconds) {
    if (_sounds.empty() || _isPaused) return;
    const AudioDevice::Scope scope(_context);
    for (Sound& sound : _sounds) sound.fade -= sound.fadePerSecond * seconds;
    stopSounds([](const Sound& sound) { return sound.fade <= 0 || sound.voice->hasEnded(); });

    _global->positions[0] = _listeners.position(0);
    std::array<ALuint, mostSounds> starting;
    ALsizei count = 0;
    for (Sound& sound : _sounds) {
        applySettings(sound);
        if (sound.voice->takeWaiting()) starting[count++] = sound.voice->source();
    }
    // In one call, so that the layers of a piece of music stay in step.
    if (count > 0) alSourcePlayv(count, starting.data());
}

void BankPlayer::applySettings(Sound& sound) {
    const Posting& posting = *sound.posting;
    const GameObject& object = *posting.object;
    float gain = sound.play.gain * sound.fade * object.volume * factor(posting, sound.play.volumes);
    if (!allHold(sound.play.states, _states)) gain = 0;
    if (sound.play.range > 0) {
        const Listeners::Hearing hearing = _listeners.hear(object.positions, object.listenerMask, sound.play.range);
        gain *= hearing.gain;
        sound.voice->setDirection(hearing.direction);
    }
    sound.voice->setGain(gain);
    sound.voice->setPitch(factor(posting, sound.play.pitches));
    for (size_t index = 0; index < object.sends.size(); ++index) {
        sound.voice->setSend(index, reverbOf(object.sends[index]), object.sends[index].share);
    }
}

float BankPlayer::parameterValue(const Posting& posting, Id parameter) const {
    const Parameters* const nearestFirst[] = {&posting.parameters, &posting.object->parameters, &_global->parameters};
    for (const Parameters* values : nearestFirst) {
        if (const auto found = values->find(parameter); found != values->end()) return found->second;
    }
    return _library.parameterDefault(parameter);
}

float BankPlayer::factor(const Posting& posting, const std::vector<SoundBank::Curve>& curves) const {
    float product = 1;
    for (const SoundBank::Curve& curve : curves) product *= curve.at(parameterValue(posting, curve.parameter));
    return product;
}

std::shared_ptr<Reverb> BankPlayer::reverbOf(const AuxSend& send) {
    const std::optional<float> seconds = send.share > 0 ? _library.busSeconds(send.bus) : std::nullopt;
    if (!seconds) return nullptr;
    std::shared_ptr<Reverb>& reverb = _reverbs[send.bus];
    if (!reverb) reverb = std::make_shared<Reverb>(*seconds);
    return reverb;
}

// --- Objects ---

Result BankPlayer::registerObject(ObjectId id) {
    if (id == NO_OBJECT) return UNKNOWN;
    std::shared_ptr<GameObject>& object = _objects[id];
    if (!object) object = std::make_shared<GameObject>();
    object->id = id;
    return DONE;
}

Result BankPlayer::unregisterObject(ObjectId id) {
    return _objects.erase(id) ? DONE : UNKNOWN;
}

std::shared_ptr<BankPlayer::GameObject> BankPlayer::findObjectOrGlobal(ObjectId id) const {
    if (id == NO_OBJECT) return _global;
    const auto found = _objects.find(id);
    return found != _objects.end() ? found->second : nullptr;
}

template <typename Change>
Result BankPlayer::changeObject(ObjectId id, Change change) {
    const auto found = _objects.find(id);
    if (found == _objects.end()) return UNKNOWN;
    change(*found->second);
    return DONE;
}

Result BankPlayer::setPositions(ObjectId id, std::vector<Vec3> positions) {
    return changeObject(id, [&](GameObject& object) { object.positions = std::move(positions); });
}

Result BankPlayer::setActiveListeners(ObjectId id, uint32_t mask) {
    return changeObject(id, [&](GameObject& object) { object.listenerMask = mask; });
}

Result BankPlayer::setSwitch(ObjectId id, Id group, Id value) {
    return changeObject(id, [&](GameObject& object) { object.switches[group] = value; });
}

Result BankPlayer::setOutputVolume(ObjectId id, float volume) {
    return changeObject(id, [&](GameObject& object) { object.volume = volume; });
}

Result BankPlayer::setAuxSends(ObjectId id, std::span<const AuxSend> sends) {
    sends = sends.first(std::min(sends.size(), BankVoice::SENDS));
    if (std::ranges::any_of(sends, [this](const AuxSend& send) { return !_library.busSeconds(send.bus); })) {
        return UNKNOWN;
    }
    return changeObject(id, [&](GameObject& object) {
        object.sends.fill({});
        std::ranges::copy(sends, object.sends.begin());
    });
}

// --- Events ---

PlayingId BankPlayer::postEvent(Id event, ObjectId objectId, std::function<void()> whenEnded) {
    const auto bank = _library.findBankOfEvent(event);
    const auto object = findObjectOrGlobal(objectId);
    if (!_context || !bank || !bank->canPlay(event) || !object) return 0;

    const auto posting = std::make_shared<Posting>();
    if (++_lastPlayingId == 0) ++_lastPlayingId;
    posting->id = _lastPlayingId;
    posting->event = event;
    posting->bank = bank;
    posting->object = object;
    posting->whenEnded = std::move(whenEnded);

    const SoundBank::Event& actions = bank->text->events.at(event);
    for (const Id stopped : actions.stops) {
        stopSounds([&](const Sound& s) { return s.posting->event == stopped && s.posting->object->id == objectId; });
    }
    for (const SoundBank::Play& play : actions.plays) {
        if (allHold(play.switches, object->switches)) start(posting, play);
    }
    return posting->id;
}

void BankPlayer::start(const std::shared_ptr<Posting>& posting, const SoundBank::Play& play) {
    const AudioDevice::Scope scope(_context);
    if (_sounds.size() == mostSounds) stopSounds([](const Sound& sound) { return sound.voice->hasEnded(); });
    if (_sounds.size() == mostSounds) _sounds.pop_front();
    _sounds.emplace_back(posting, play);
    posting->longestSound = std::max(posting->longestSound, posting->bank->sounds[play.sound]->seconds());
}

Result BankPlayer::seek(Id event, ObjectId object, float fraction) {
    if (!_library.findBankOfEvent(event) || !findObjectOrGlobal(object)) return UNKNOWN;
    fraction = fraction > 0 ? std::min(fraction, 1.0f) : 0;
    const AudioDevice::Scope scope(_context);
    for (Sound& sound : _sounds) {
        const Posting& posting = *sound.posting;
        if (posting.event == event && posting.object->id == object) sound.voice->seek(fraction * posting.longestSound);
    }
    return DONE;
}

void BankPlayer::stop(PlayingId playing, float fadeSeconds) {
    const auto isMeant = [playing](const Sound& sound) { return sound.posting->id == playing; };
    if (!(fadeSeconds > 0)) return stopSounds(isMeant);
    for (Sound& sound : _sounds) {
        // A second call may hasten the end, but not put it off.
        if (isMeant(sound)) sound.fadePerSecond = std::max(sound.fadePerSecond, sound.fade / fadeSeconds);
    }
}

void BankPlayer::stopAll(ObjectId object) {
    stopSounds([object](const Sound& sound) { return object == NO_OBJECT || sound.posting->object->id == object; });
}

// --- Parameters and states ---

Result BankPlayer::setParameter(Id parameter, float value, ObjectId id) {
    const auto object = findObjectOrGlobal(id);
    if (!object) return UNKNOWN;
    object->parameters[parameter] = value;
    return DONE;
}

Result BankPlayer::setParameterOfPosting(Id parameter, float value, PlayingId playing) {
    const auto sound = std::ranges::find(_sounds, playing, [](const Sound& each) { return each.posting->id; });
    if (sound == _sounds.end()) return UNKNOWN;
    sound->posting->parameters[parameter] = value;
    return DONE;
}

Result BankPlayer::resetParameter(Id parameter, ObjectId id) {
    const auto object = findObjectOrGlobal(id);
    if (!object) return UNKNOWN;
    object->parameters.erase(parameter);
    return DONE;
}

Result BankPlayer::setState(Id group, Id value) {
    _states[group] = value;
    return DONE;
}

Result BankPlayer::suspend(bool runOn) {
    setAudible(false);  // In a pause too: it silences the echoes.
    _isPaused = !runOn;
    if (runOn) {
        update(0);
    } else {
        const AudioDevice::Scope scope(_context);
        for (Sound& sound : _sounds) sound.voice->pause();
    }
    return DONE;
}

Result BankPlayer::wakeUp() {
    setAudible(true);
    _isPaused = false;
    update(0);
    return DONE;
}

}  // namespace engine::wwise
