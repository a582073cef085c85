#include "audio/banks/SoundEngine.h"

#include <unordered_set>

#include "audio/banks/ScriptNotices.h"
#include "audio/banks/WwiseEngine.h"
#include "base/StringUtils.h"
#include "base/log.h"
#include "script/scriptErrors.h"

namespace engine::wwise::SoundEngine {

static constexpr unsigned endOfEvent = 1;
enum PreparationType { LOAD, UNLOAD };

/// The objects that were registered in debug mode. Only the log depends on it.
static std::unordered_set<ObjectId> debugObjects;

// --- The log ---

/// The log has 64 bits for an object, all of them set for NO_OBJECT.
static unsigned long logged(ObjectId object) {
    return object == NO_OBJECT ? ~0ul : object;
}

/// A failure always, a success only in debug mode.
__attribute__((format(printf, 2, 3))) static void tell(bool succeeded, const char* format, ...) {
    if (succeeded && !WwiseEngine::debugMode) return;
    va_list values;
    va_start(values, format);
    const std::string text = StringUtils::formatList(format, values);
    va_end(values);
    if (succeeded) {
        log("WWISELOG: %s", text.c_str());
    } else {
        logError("WWISEERROR: %s", text.c_str());
    }
}

static void logTrace(const char* operation) {
    tell(false, "%s Trace:%s", operation, GetCurStackTrace().c_str());
}

static void checkRegistered(const char* operation, ObjectId object) {
    if (!WwiseEngine::debugMode || object == NO_OBJECT || debugObjects.contains(object)) return;
    tell(false, "%s goid=%lu, not exist!", operation, logged(object));
}

// --- Banks ---

using MakeTask = std::function<BankTask(BankLibrary&, const BankFiles&)>;

static Result run(const MakeTask& makeTask) {
    WwiseEngine* engine = WwiseEngine::running();
    return engine ? engine->library().tasks().run(makeTask(engine->library(), engine->files())) : NOT_INITIALISED;
}

static Result runInBackground(const MakeTask& makeTask, Id bank, PyObject* callback, PyObject* extra = nullptr) {
    WwiseEngine* engine = WwiseEngine::running();
    if (!engine) return NOT_INITIALISED;
    const ScriptNotices::Notice notice = ScriptNotices::getInstance().add(callback, extra);
    engine->library().tasks().runInBackground(
        makeTask(engine->library(), engine->files()),
        [notice, bank](Result result) { ScriptNotices::getInstance().send(notice, bank, result); });
    return DONE;
}

static BankTask refusal() {
    return {.finish = [] { return UNKNOWN; }};
}

static MakeTask bankPreparation(unsigned type, const std::string& name, bool withSounds) {
    return [=](BankLibrary& library, const BankFiles& files) {
        if (type == LOAD) return library.load(files, name, withSounds);
        return type == UNLOAD ? library.unload(BankLibrary::idOfBank(name)) : refusal();
    };
}

static MakeTask unloading(Id bank) {
    return [bank](BankLibrary& library, const BankFiles&) { return library.unload(bank); };
}

static MakeTask eventPreparation(unsigned type, const std::vector<Id>& events) {
    return [=](BankLibrary& library, const BankFiles& files) {
        if (type == LOAD) return library.prepareEvents(files, events);
        return type == UNLOAD ? library.releaseEvents(events) : refusal();
    };
}

static Id concludeLoad(const char* operation, const std::string& name, Result result) {
    const Id bank = result == DONE || result == ALREADY_LOADED ? BankLibrary::idOfBank(name) : FAILED;
    if (result == ALREADY_LOADED) {
        log("WWISEWARNING: %s:%s,%d,%u", operation, name.c_str(), result, bank);
        return bank;
    }
    tell(result == DONE, "%s:%s,%d,%u", operation, name.c_str(), result, bank);
    if (result != DONE) logTrace(operation);
    return bank;
}

Id LoadBank(const std::string& name) {
    return concludeLoad("LoadBank", name, run(bankPreparation(LOAD, name, true)));
}

/// While tasks wait it can't be told: one of them may unload it.
static bool isSurelyLoaded(Id id) {
    WwiseEngine* engine = WwiseEngine::running();
    const auto bank = engine && engine->library().tasks().isIdle() ? engine->library().findBank(id) : nullptr;
    return bank && bank->isWhole;
}

Id LoadBankAsync(const std::string& name, PyObject* callback) {
    const Id bank = BankLibrary::idOfBank(name);
    const Result result =
        isSurelyLoaded(bank) ? ALREADY_LOADED : runInBackground(bankPreparation(LOAD, name, true), bank, callback);
    return concludeLoad("LoadBankAsync", name, result);
}

Result PrepareBank(unsigned type, const std::string& name, unsigned flags) {
    const Result result = run(bankPreparation(type, name, flags != 0));
    tell(result == DONE, "PrepareBank:%s,%d,%d", name.c_str(), result, flags);
    return result;
}

Result PrepareBankAsync(unsigned type, const std::string& name, unsigned flags, PyObject* callback) {
    const Id bank = BankLibrary::idOfBank(name);
    const Result result = runInBackground(bankPreparation(type, name, flags != 0), bank, callback);
    tell(result == DONE, "PrepareBankAsync:%s,%d,%d", name.c_str(), result, flags);
    return result;
}

Result UnloadBank(Id bank) {
    const Result result = run(unloading(bank));
    tell(result == DONE, "UnloadBank:%d,%u", result, bank);
    return result;
}

Result UnloadBankAsync(Id bank, PyObject* callback) {
    const Result result = runInBackground(unloading(bank), bank, callback);
    tell(result == DONE, "UnloadBankAsync:%d,%u", result, bank);
    return result;
}

Result PrepareEvent(unsigned type, const std::vector<Id>& events) {
    const Result result = run(eventPreparation(type, events));
    tell(result == DONE, "PrepareEvent:%d", result);
    return result;
}

Result PrepareEventAsync(unsigned type, const std::vector<Id>& events, PyObject* eventList, PyObject* callback) {
    const Result result = runInBackground(eventPreparation(type, events), 0, callback, eventList);
    tell(result == DONE, "PrepareEventAsync:%d", result);
    return result;
}

// --- Objects and listeners ---

static BankPlayer* player() {
    WwiseEngine* engine = WwiseEngine::running();
    return engine ? &engine->player() : nullptr;
}

template <typename... Parameters, typename... Values>
static Result ask(Result (BankPlayer::*operation)(Parameters...), Values&&... values) {
    return player() ? (player()->*operation)(std::forward<Values>(values)...) : NOT_INITIALISED;
}

Result RegisterGameObj(ObjectId object, const std::string& name) {
    const Result result = ask(&BankPlayer::registerObject, object);
    tell(result == DONE, "RegisterGameObj:%d,%lu,%s", result, logged(object), name.c_str());
    if (WwiseEngine::debugMode && !debugObjects.insert(object).second) {
        logError("WWISEERROR_RG: goid=%lu exist!", logged(object));
        logTrace("RegisterGameObj");
    }
    return result;
}

Result UnregisterGameObj(ObjectId object) {
    const Result result = ask(&BankPlayer::unregisterObject, object);
    if (result == DONE) {
        tell(true, "UnregisterGameObj:%d,%lu", result, logged(object));
    } else {
        log("WWISEERROR: UnregisterGameObj:%d,%lu", result, logged(object));
    }
    if (WwiseEngine::debugMode && !debugObjects.erase(object)) {
        logError("WWISEERROR_UR:  goid=%lu not exist!", logged(object));
        logTrace("UnregisterGameObj");
    }
    return result;
}

Result SetMultiplePositions(ObjectId object, std::vector<Vec3> positions) {
    return ask(&BankPlayer::setPositions, object, std::move(positions));
}

Result SetActiveListeners(ObjectId object, uint32_t mask) {
    return ask(&BankPlayer::setActiveListeners, object, mask);
}

Result SetGameObjectOutputBusVolume(ObjectId object, float volume) {
    const Result result = ask(&BankPlayer::setOutputVolume, object, volume);
    tell(result == DONE, "SetGameObjectOutputBusVolume:%d,%lu,%f", result, logged(object), volume);
    return result;
}

Result SetGameObjectAuxSendValues(ObjectId object, std::span<const AuxSend> sends) {
    checkRegistered("SGOASV", object);
    const Result result = ask(&BankPlayer::setAuxSends, object, sends);
    tell(result == DONE, "SetGameObjectAuxSendValues:%d,%lu", result, logged(object));
    return result;
}

Result SetListenerPosition(unsigned index, const Placement& placement) {
    return player() ? player()->listeners().setPlacement(index, placement) : NOT_INITIALISED;
}

Result SetListenerSpatialization(unsigned index, bool spatialized, uint32_t speakerMask, float firstOffset) {
    const Result result =
        player() ? player()->listeners().setSpatialization(index, spatialized, firstOffset) : NOT_INITIALISED;
    tell(true, "SetListenerSpatialization:%d,%d,%d,%d", result, index, spatialized, speakerMask);
    return result;
}

// --- Events ---

PlayingId PostEvent(Id event, ObjectId object, PyObject* callback, unsigned flags) {
    checkRegistered("PostEvent", object);
    ScriptNotices& notices = ScriptNotices::getInstance();
    ScriptNotices::Notice notice;
    std::function<void()> whenEnded;
    if (callback && flags & endOfEvent) {
        notice = notices.add(callback);
        whenEnded = [&notices, notice, object] { notices.send(notice, object, endOfEvent); };
    }

    const PlayingId playing = player() ? player()->postEvent(event, object, std::move(whenEnded)) : 0;
    if (playing == 0) {
        notices.drop(notice);
        tell(false, "PostEvent:%u,%lu,%u", event, logged(object), playing);
        return 0;
    }
    if (const auto record = notice.lock()) record->playingId = playing;
    tell(true, "PostEvent:%d,%lu,%u", event, logged(object), playing);
    return playing;
}

void CancelEventCallback(PlayingId playing) {
    ScriptNotices::getInstance().dropOfPosting(playing);
    tell(true, "CancelEventCallback:%u", playing);
}

Result SeekOnEvent(Id event, ObjectId object, float fraction) {
    checkRegistered("SeekOnEvent", object);
    const Result result = ask(&BankPlayer::seek, event, object, fraction);
    tell(result == DONE, "SeekOnEvent:%d,%u,%lu,%f", result, event, logged(object), fraction);
    return result;
}

void StopAll(ObjectId object) {
    checkRegistered("StopAll", object);
    if (player()) player()->stopAll(object);
    tell(true, "StopAll:%lu", logged(object));
}

void StopPlayingID(PlayingId playing, int milliseconds) {
    if (player()) player()->stop(playing, static_cast<float>(milliseconds) / 1000);
    tell(true, "StopPlayingID:%u,%d", playing, milliseconds);
}

// --- Parameters, switches and states ---

Result SetRTPCValue(Id parameter, float value, ObjectId object) {
    checkRegistered("SetRTPCValue", object);
    const Result result = ask(&BankPlayer::setParameter, parameter, value, object);
    tell(result == DONE, "SetRTPCValue:%d,%u,%f,%lu", result, parameter, value, logged(object));
    return result;
}

Result SetRTPCValueByPlayingID(Id parameter, float value, PlayingId playing) {
    const Result result = ask(&BankPlayer::setParameterOfPosting, parameter, value, playing);
    tell(result == DONE, "SetRTPCValueByPlayingID:%d,%u,%f,%u", result, parameter, value, playing);
    return result;
}

Result ResetRTPCValue(Id parameter, ObjectId object) {
    checkRegistered("ResetRTPCValue", object);
    const Result result = ask(&BankPlayer::resetParameter, parameter, object);
    tell(result == DONE, "ResetRTPCValue:%d,%u,%lu", result, parameter, logged(object));
    return result;
}

Result SetSwitch(Id group, Id value, ObjectId object) {
    checkRegistered("SetSwitch", object);
    const Result result = ask(&BankPlayer::setSwitch, object, group, value);
    tell(result == DONE, "SetSwitch:%d,%u,%u,%lu", result, group, value, logged(object));
    return result;
}

Result SetState(Id group, Id value) {
    const Result result = ask(&BankPlayer::setState, group, value);
    tell(result == DONE, "SetState:%d,%u,%u", result, group, value);
    return result;
}

Result Suspend(bool renderAnyway) {
    const Result result = ask(&BankPlayer::suspend, renderAnyway);
    tell(result == DONE, "Suspend:%d,%d", result, renderAnyway);
    return result;
}

Result WakeupFromSuspend() {
    const Result result = ask(&BankPlayer::wakeUp);
    tell(result == DONE, "WakeupFromSuspend:%d", result);
    return result;
}

}  // namespace engine::wwise::SoundEngine
