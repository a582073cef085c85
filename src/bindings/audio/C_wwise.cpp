#include "audio/banks/SoundEngine.h"
#include "audio/banks/WwiseEngine.h"
#include "audio/banks/nearestPoint.h"
#include "bindings/audio/labelled.h"
#include "bindings/audio/modules.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"

namespace engine {

using namespace wwise;
using namespace wwise::SoundEngine;

extern ScriptType cWwiseEngine;

namespace {

/// The items of a list as numbers; none for each that is no number.
struct Numbers {
    std::vector<std::optional<float>> items;

    std::optional<Vec3> pointAt(size_t first) const {
        if (!items[first] || !items[first + 1] || !items[first + 2]) return std::nullopt;
        return Vec3(*items[first], *items[first + 1], *items[first + 2]);
    }
};

}  // namespace

template <typename T>
static std::optional<T> valueOrNothing(PyObject* item) {
    ArgumentCursor cursor{&item, &item + 1, nullptr};
    T value;
    if (Argument<T>::read(cursor, value)) return value;
    PyErr_Clear();
    return std::nullopt;
}

template <>
struct Argument<Numbers> : SingleArgument<Numbers> {
    static bool read(ArgumentCursor& cursor, Numbers& result) {
        // A copy: an item's own conversion could change a list.
        const PyOwned items(PySequence_Tuple(cursor.take()));
        if (!items) return false;
        for (Py_ssize_t i = 0; i < PyTuple_GET_SIZE(items.get()); ++i) {
            result.items.push_back(valueOrNothing<float>(PyTuple_GET_ITEM(items.get(), i)));
        }
        return true;
    }
};

/// Each takes nine numbers: where it is, then its front and its top, which change nothing of what is heard.
static uint32_t setMultiplePositions(ObjectId object, const Numbers& numbers, Opt<unsigned> /*type*/) {
    constexpr size_t numbersPerPosition = 9;
    if (std::ranges::count(numbers.items, std::optional<float>()) > 0) {
        logError("CSoundEngine_SetMultiplePositions Parse");
        return REFUSED;
    }
    std::vector<Vec3> positions(numbers.items.size() / numbersPerPosition);
    for (size_t i = 0; i < positions.size(); ++i) positions[i] = *numbers.pointAt(i * numbersPerPosition);
    return SetMultiplePositions(object, std::move(positions));
}

static Result setListenerSpatialization(unsigned index, unsigned spatialized, uint32_t speakerMask,
                                        Opt<PyObject*, nullptr> offsetList) {
    const Numbers offsets = offsetList ? valueOrNothing<Numbers>(offsetList).value_or(Numbers()) : Numbers();
    const auto first = std::ranges::find_if(offsets.items, [](const auto& offset) { return offset.has_value(); });
    return SetListenerSpatialization(index, spatialized != 0, speakerMask, first != offsets.items.end() ? **first : 0);
}

static PlayingId postEvent(Id event, ObjectId object, Opt<PyObject*, nullptr> callback, Opt<unsigned, 1> type) {
    return PostEvent(event, object, callback.value == Py_None ? nullptr : callback.value, type);
}

static uint32_t prepareEvent(unsigned type, const std::vector<Id>& events) {
    return events.empty() ? REFUSED : static_cast<uint32_t>(PrepareEvent(type, events));
}

static uint32_t prepareEventAsync(unsigned type, PyObject* list, PyObject* callback) {
    const auto events = valueOrNothing<std::vector<Id>>(list);
    return !events || events->empty() ? REFUSED
                                      : static_cast<uint32_t>(PrepareEventAsync(type, *events, list, callback));
}

static PyObject* setAuxSendValues(ObjectId object, PyObject* shares) {
    const PyOwned entries(PyDict_Items(shares));
    if (!entries) return nullptr;
    std::vector<AuxSend> sends;
    for (Py_ssize_t i = 0; i < PyList_GET_SIZE(entries.get()); ++i) {
        PyObject* entry = PyList_GET_ITEM(entries.get(), i);
        const auto bus = valueOrNothing<Id>(PyTuple_GET_ITEM(entry, 0));
        const auto share = valueOrNothing<float>(PyTuple_GET_ITEM(entry, 1));
        if (bus && share) sends.push_back({*bus, *share});
    }
    return toScript(SetGameObjectAuxSendValues(object, sends));
}

/// Null stands for a refusal.
static PyObject* getNearestPoint(const Numbers& corners, const Numbers& place) {
    std::vector<Vec3> vertices;
    for (size_t first = 0; first + 2 < corners.items.size(); first += 3) {
        if (const auto vertex = corners.pointAt(first)) vertices.push_back(*vertex);
    }
    const std::optional<Vec3> point = place.items.size() > 2 ? place.pointAt(0) : Vec3();
    const std::optional<Vec3> nearest = point ? GetNearestPoint(vertices, *point) : std::nullopt;
    return nearest ? toScript(*nearest) : nullptr;
}

static constexpr ScriptMethod wwiseFunctions[] = {
    labelled<"CSoundEngine_GetIDFromString", GetIDFromString>("SoundEngine_GetIDFromString"),

    // Banks.
    labelled<"CSoundEngine_LoadBank", LoadBank>("SoundEngine_LoadBank"),
    labelled<"CSoundEngine_LoadBankAysnc", LoadBankAsync>("SoundEngine_LoadBankAsync"),
    labelled<"CSoundEngine_PrepareBank", PrepareBank>("SoundEngine_PrepareBank"),
    labelled<"CSoundEngine_PrepareBankAsync", PrepareBankAsync>("SoundEngine_PrepareBankAsync"),
    labelled<"CSoundEngine_UnloadBank", UnloadBank>("SoundEngine_UnloadBank"),
    labelled<"CSoundEngine_UnloadBankAsync", UnloadBankAsync>("SoundEngine_UnloadBankAsync"),
    labelled<"CSoundEngine_PrepareEvent", prepareEvent>("SoundEngine_PrepareEvent"),
    labelled<"", prepareEventAsync>("SoundEngine_PrepareEventAsync"),

    // Objects and listeners.
    labelled<"CSoundEngine_RegisterGameObj", RegisterGameObj>("SoundEngine_RegisterGameObj"),
    labelled<"CSoundEngine_UnregisterGameObj", UnregisterGameObj>("SoundEngine_UnregisterGameObj"),
    labelled<"CSoundEngine_SetPosition", [](ObjectId object, Vec3 position, Vec3 /*front*/,
                                            Vec3 /*top*/) { return SetMultiplePositions(object, {position}); }>(
        "SoundEngine_SetPosition"),
    labelled<"CSoundEngine_SetMultiplePositions", setMultiplePositions>("SoundEngine_SetMultiplePositions", "type"),
    labelled<"", SetActiveListeners>("SoundEngine_SetActiveListeners"),
    labelled<"CSoundEngine_SetGameObjectOutputBusVolume", SetGameObjectOutputBusVolume>(
        "SoundEngine_SetGameObjectOutputBusVolume"),
    labelled<"CSoundEngine_SetGameObjectAuxSendValues", setAuxSendValues>("SoundEngine_SetGameObjectAuxSendValues"),
    labelled<"CSoundEngine_SetListenerPosition",
             [](unsigned index, Vec3 position, Vec3 front, Vec3 top) {
                 return SetListenerPosition(index, {position, front, top});
             }>("SoundEngine_SetListenerPosition"),
    labelled<"CSoundEngine_SetListenerSpatialization", setListenerSpatialization>(
        "SoundEngine_SetListenerSpatialization", "offset"),
    labelled<"CSoundEngine_GetNearestPoint", getNearestPoint, answerNone>("SoundEngine_GetNearestPoint"),

    // Events.
    labelled<"CSoundEngine_PostEvent", postEvent>("SoundEngine_PostEvent", "callback", "type"),
    labelled<"CSoundEngine_CancelEventCallback",
             [](PlayingId playing) {
                 CancelEventCallback(playing);
                 return DONE;
             }>("SoundEngine_CancelEventCallback"),
    labelled<"CSoundEngine_SeekOnEvent", SeekOnEvent>("SoundEngine_SeekOnEvent"),
    labelled<"CSoundEngine_StopAll",
             [](ObjectId object) {
                 StopAll(object);
                 return DONE;
             }>("SoundEngine_StopAll"),
    labelled<"CSoundEngine_StopPlayingID",
             [](PlayingId playing, unsigned milliseconds) {
                 StopPlayingID(playing, static_cast<int>(milliseconds));
                 return DONE;
             }>("SoundEngine_StopPlayingID"),

    // Parameters, switches and states.
    labelled<"CSoundEngine_SetRTPCValue", SetRTPCValue>("SoundEngine_SetRTPCValue"),
    labelled<"CSoundEngine_SetRTPCValueByPlayingID", SetRTPCValueByPlayingID>("SoundEngine_SetRTPCValueByPlayingID"),
    labelled<"CSoundEngine_ResetRTPCValue", ResetRTPCValue>("SoundEngine_ResetRTPCValue"),
    labelled<"CSoundEngine_SetSwitch", SetSwitch>("SoundEngine_SetSwitch"),
    labelled<"CSoundEngine_SetState", SetState>("SoundEngine_SetState"),

    // The whole.
    labelled<"CSoundEngine_Suspend", Suspend>("SoundEngine_Suspend"),
    labelled<"", WakeupFromSuspend>("SoundEngine_WakeupFromSuspend"),
    labelled<"CSoundEngine_SetDebugMode", [](unsigned mode) { return std::exchange(WwiseEngine::debugMode, mode); }>(
        "SoundEngine_SetDebugMode"),
    labelled<"CSoundEngine_SetMaxPoolNum",
             [](unsigned count) { return std::exchange(WwiseEngine::maxPoolCount, count); }>(
        "SoundEngine_SetMaxPoolNum"),
};

void makeWwiseModule() {
    if (PyObject* module = makeScriptModule("C_wwise", wwiseFunctions)) cWwiseEngine.addTo(module);
}

}  // namespace engine
