#pragma once

#include <span>
#include <string>
#include <vector>

#include "audio/banks/BankPlayer.h"
#include "base/Ref.h"

// The bank player as scripts call it: each function passes its values on, tells the outcome in the log, and gives
// NOT_INITIALISED while no WwiseEngine runs. A callback is called once, on the main thread.

namespace engine::wwise::SoundEngine {

/// What the functions that give an ID answer when they fail.
inline constexpr Id FAILED = ~Id{0};

// Banks. A preparation of type 0 loads, one of type 1 unloads. With flags 0 a bank is loaded without its sounds.
Id LoadBank(const std::string& name);
/// No callback comes for a bank that is loaded already.
Id LoadBankAsync(const std::string& name, PyObject* callback);
Result PrepareBank(unsigned type, const std::string& name, unsigned flags);
Result PrepareBankAsync(unsigned type, const std::string& name, unsigned flags, PyObject* callback);
Result UnloadBank(Id bank);
Result UnloadBankAsync(Id bank, PyObject* callback);
Result PrepareEvent(unsigned type, const std::vector<Id>& events);
/// The callback gets `eventList` back.
Result PrepareEventAsync(unsigned type, const std::vector<Id>& events, PyObject* eventList, PyObject* callback);

// Objects and listeners.
Result RegisterGameObj(ObjectId object, const std::string& name);
Result UnregisterGameObj(ObjectId object);
Result SetMultiplePositions(ObjectId object, std::vector<Vec3> positions);
Result SetActiveListeners(ObjectId object, uint32_t mask);
Result SetGameObjectOutputBusVolume(ObjectId object, float volume);
Result SetGameObjectAuxSendValues(ObjectId object, std::span<const AuxSend> sends);
Result SetListenerPosition(unsigned index, const Placement& placement);
Result SetListenerSpatialization(unsigned index, bool spatialized, uint32_t speakerMask, float firstOffset);

// Events.
/// 0 when it fails. The callback, which may be null, comes at the end if bit 0 of the flags is set.
PlayingId PostEvent(Id event, ObjectId object, PyObject* callback, unsigned flags);
void CancelEventCallback(PlayingId playing);
Result SeekOnEvent(Id event, ObjectId object, float fraction);
void StopAll(ObjectId object);
void StopPlayingID(PlayingId playing, int milliseconds);

Result SetRTPCValue(Id parameter, float value, ObjectId object);
Result SetRTPCValueByPlayingID(Id parameter, float value, PlayingId playing);
Result ResetRTPCValue(Id parameter, ObjectId object);
Result SetSwitch(Id group, Id value, ObjectId object);
Result SetState(Id group, Id value);

Result Suspend(bool renderAnyway);
Result WakeupFromSuspend();

}  // namespace engine::wwise::SoundEngine
