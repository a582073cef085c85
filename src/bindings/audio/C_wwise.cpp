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
    labelled<"CSoundEngine_GetIDFromString", GetIDFromString>("SoundEngine_GetIDFromString(name)"),

    // Banks.
    labelled<"CSoundEngine_LoadBank", LoadBank>("SoundEngine_LoadBank(name)"),
    labelled<"CSoundEngine_LoadBankAysnc", LoadBankAsync>("SoundEngine_LoadBankAsync(name, callback)"),
    labelled<"CSoundEngine_PrepareBank", PrepareBank>("SoundEngine_PrepareBank(kind, name, flags)"),
    labelled<"CSoundEngine_PrepareBankAsync", PrepareBankAsync>(
        "SoundEngine_PrepareBankAsync(kind, name, flags, callback)"),
    labelled<"CSoundEngine_UnloadBank", UnloadBank>("SoundEngine_UnloadBank(bank)"),
    labelled<"CSoundEngine_UnloadBankAsync", UnloadBankAsync>("SoundEngine_UnloadBankAsync(bank, callback)"),
    labelled<"CSoundEngine_PrepareEvent", prepareEvent>("SoundEngine_PrepareEvent(kind, events)"),
    labelled<"", prepareEventAsync>("SoundEngine_PrepareEventAsync(kind, events, callback)"),

    // Objects and listeners.
    labelled<"CSoundEngine_RegisterGameObj", RegisterGameObj>("SoundEngine_RegisterGameObj(object, name)"),
    labelled<"CSoundEngine_UnregisterGameObj", UnregisterGameObj>("SoundEngine_UnregisterGameObj(object)"),
    labelled<"CSoundEngine_SetPosition", [](ObjectId object, Vec3 position, Vec3 /*front*/,
                                            Vec3 /*top*/) { return SetMultiplePositions(object, {position}); }>(
        "SoundEngine_SetPosition(object, x, y, z, frontX, frontY, frontZ, topX, topY, topZ)"),
    labelled<"CSoundEngine_SetMultiplePositions", setMultiplePositions>(
        "SoundEngine_SetMultiplePositions(object, numbers)", "type"),
    labelled<"", SetActiveListeners>("SoundEngine_SetActiveListeners(object, mask)"),
    labelled<"CSoundEngine_SetGameObjectOutputBusVolume", SetGameObjectOutputBusVolume>(
        "SoundEngine_SetGameObjectOutputBusVolume(object, volume)"),
    labelled<"CSoundEngine_SetGameObjectAuxSendValues", setAuxSendValues>(
        "SoundEngine_SetGameObjectAuxSendValues(object, shares)"),
    labelled<"CSoundEngine_SetListenerPosition",
             [](unsigned index, Vec3 position, Vec3 front, Vec3 top) {
                 return SetListenerPosition(index, {position, front, top});
             }>("SoundEngine_SetListenerPosition(listener, x, y, z, frontX, frontY, frontZ, topX, topY, topZ)"),
    labelled<"CSoundEngine_SetListenerSpatialization", setListenerSpatialization>(
        "SoundEngine_SetListenerSpatialization(listener, spatialized, speakerMask)", "offset"),
    labelled<"CSoundEngine_GetNearestPoint", getNearestPoint, answerNone>(
        "SoundEngine_GetNearestPoint(corners, point)"),

    // Events.
    labelled<"CSoundEngine_PostEvent", postEvent>("SoundEngine_PostEvent(event, object)", "callback", "type"),
    labelled<"CSoundEngine_CancelEventCallback",
             [](PlayingId playing) {
                 CancelEventCallback(playing);
                 return DONE;
             }>("SoundEngine_CancelEventCallback(playing)"),
    labelled<"CSoundEngine_SeekOnEvent", SeekOnEvent>("SoundEngine_SeekOnEvent(event, object, fraction)"),
    labelled<"CSoundEngine_StopAll",
             [](ObjectId object) {
                 StopAll(object);
                 return DONE;
             }>("SoundEngine_StopAll(object)"),
    labelled<"CSoundEngine_StopPlayingID",
             [](PlayingId playing, unsigned milliseconds) {
                 StopPlayingID(playing, static_cast<int>(milliseconds));
                 return DONE;
             }>("SoundEngine_StopPlayingID(playing, milliseconds)"),

    // Parameters, switches and states.
    labelled<"CSoundEngine_SetRTPCValue", SetRTPCValue>("SoundEngine_SetRTPCValue(parameter, value, object)"),
    labelled<"CSoundEngine_SetRTPCValueByPlayingID", SetRTPCValueByPlayingID>(
        "SoundEngine_SetRTPCValueByPlayingID(parameter, value, playing)"),
    labelled<"CSoundEngine_ResetRTPCValue", ResetRTPCValue>("SoundEngine_ResetRTPCValue(parameter, object)"),
    labelled<"CSoundEngine_SetSwitch", SetSwitch>("SoundEngine_SetSwitch(group, value, object)"),
    labelled<"CSoundEngine_SetState", SetState>("SoundEngine_SetState(group, value)"),

    // The whole.
    labelled<"CSoundEngine_Suspend", Suspend>("SoundEngine_Suspend(renderAnyway)"),
    labelled<"", WakeupFromSuspend>("SoundEngine_WakeupFromSuspend"),
    labelled<"CSoundEngine_SetDebugMode", [](unsigned mode) { return std::exchange(WwiseEngine::debugMode, mode); }>(
        "SoundEngine_SetDebugMode(mode)"),
    labelled<"CSoundEngine_SetMaxPoolNum",
             [](unsigned count) { return std::exchange(WwiseEngine::maxPoolCount, count); }>(
        "SoundEngine_SetMaxPoolNum(count)"),
};

void makeWwiseModule() {
    if (PyObject* module = makeScriptModule("C_wwise", wwiseFunctions)) cWwiseEngine.addTo(module);
}

}  // namespace engine
