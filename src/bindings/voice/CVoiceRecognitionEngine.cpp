#include "bindings/voice/answering.h"
#include "script/ScriptType.h"
#include "voice/services/NuanceEngine.h"
#include "voice/services/SimpleVoiceRecognitionEngine.h"
#include "voice/services/VoiceRecognitionEngine.h"

namespace engine {

using Recognition = SimpleVoiceRecognitionEngine;
using Cloud = VoiceRecognitionEngine;
using Text = const std::string&;

template <FixedText Operation, auto Function, PyObject* (*OnError)() = logAndNone>
static constexpr ScriptMethod operation(const char* name) {
    return answeringMethod<"SimpleVoiceRecognitionEngine", Operation, Function, OnError>(name);
}

static int removeVR(Recognition& recognition, Text path) {
    recognition.removeVR(path);
    return 0;
}

// --- Of the selected service ---

static NuanceEngine* selectedDictation() {
    return Recognition::vrSelect == Recognition::DICTATION ? NuanceEngine::getInstance() : nullptr;
}

static void setTimeLimit(Recognition&, int milliseconds) {
    Recognition::getSelected().timeLimit = std::max(milliseconds / 1000, 5);
}

static int setLanguage(Recognition&, Text language) {
    Recognition::getSelected().language = language;
    return 0;
}

static std::string getVrUrl(Recognition&) {
    return selectedDictation() ? selectedDictation()->url : Cloud::getInstance()->vrUrl;
}

static void setVrUrl(Recognition&, Text url) {
    Cloud::getInstance()->vrUrl = url;
    if (NuanceEngine* dictation = selectedDictation()) dictation->url = url;
}

// --- Of one service ---

template <auto Field>
static std::string getOfCloud(Recognition&) {
    return Cloud::getInstance()->*Field;
}

template <auto Field>
static void setOfCloud(Recognition&, Text value) {
    Cloud::getInstance()->*Field = value;
}

template <auto Field>
static std::string getOfDictation() {
    return selectedDictation() ? selectedDictation()->*Field : "";
}

template <auto Field>
static void setOfDictation(Text value) {
    if (NuanceEngine* dictation = selectedDictation()) dictation->*Field = value;
}

static constexpr ScriptMethod recognitionMethods[] = {
    function<[] { return Recognition::getInstance(); }>("GetInstance"),
    function<[] { Recognition::destroyInstance(); }>("Destroy"),
    operation<"startVR", [](Recognition& r, Text path) { return r.startVR(path); }, logAndAnswer<0>>("StartVR"),
    operation<"getVRStatus", [](Recognition& r, Text path) { return r.getVRStatus(path); }, logAndAnswer<0>>(
        "GetVRStatus"),
    method<"SimpleVoiceRecognitionEngine", "getVRResult",
           [](Recognition& r, Text path) { return r.getVRResult(path); }>("GetVRResult"),
    operation<"getVRError", [](Recognition& r) { return r.getVRError(); }>("GetVRError"),
    operation<"removeVR", removeVR, logAndAnswer<0>>("RemoveVR"),

    answeringFunction<[] { return Recognition::vrSelect; }>("GetVrSelect"),
    answeringFunction<[](int service) { Recognition::vrSelect = service; }>("SetVrSelect"),
    answeringFunction<[] { return Recognition::vrType; }>("GetVrType"),
    answeringFunction<[](int form) { Recognition::vrType = form; }>("SetVrType"),

    operation<"getVrTimeLimit", [](Recognition&) { return Recognition::getSelected().timeLimit * 1000; }>(
        "GetVRTimeLimit"),
    operation<"setVrTimeLimit", setTimeLimit>("SetVRTimeLimit"),
    operation<"setLan", setLanguage, logAndAnswer<0>>("SetLan"),
    operation<"getCuid", [](Recognition&) { return Recognition::getSelected().cuid; }>("GetCuid"),
    operation<"setCuid", [](Recognition&, Text id) { Recognition::getSelected().cuid = id; }>("SetCuid"),
    operation<"getVrUrl", getVrUrl>("GetVrUrl"),
    operation<"setVrUrl", setVrUrl>("SetVrUrl"),

    operation<"getTokenTime", [](Recognition&) { return Cloud::getInstance()->getTokenTime(); }>("GetTokenTime"),
    operation<"setTokenTime", [](Recognition&, int64_t time) { Cloud::getInstance()->setTokenTime(time); }>(
        "SetTokenTime"),
    operation<"getToken", getOfCloud<&Cloud::token>>("GetToken"),
    operation<"setToken", setOfCloud<&Cloud::token>>("SetToken"),
    operation<"getUrl", getOfCloud<&Cloud::url>>("GetUrl"),
    operation<"setUrl", setOfCloud<&Cloud::url>>("SetUrl"),
    operation<"getClientId", getOfCloud<&Cloud::clientId>>("GetClientId"),
    operation<"setClientId", setOfCloud<&Cloud::clientId>>("SetClientId"),
    operation<"getClientSecret", getOfCloud<&Cloud::clientSecret>>("GetClientSecret"),
    operation<"setClientSecret", setOfCloud<&Cloud::clientSecret>>("SetClientSecret"),
    operation<"getClientUrl", getOfCloud<&Cloud::clientUrl>>("GetClientUrl"),
    operation<"setClientUrl", setOfCloud<&Cloud::clientUrl>>("SetClientUrl"),

    answeringFunction<getOfDictation<&NuanceEngine::appId>>("GetVrAppId"),
    answeringFunction<setOfDictation<&NuanceEngine::appId>>("SetVrAppId"),
    answeringFunction<getOfDictation<&NuanceEngine::appKey>>("GetVrAppKey"),
    answeringFunction<setOfDictation<&NuanceEngine::appKey>>("SetVrAppKey"),
};

ScriptType cVoiceRecognitionEngine{
    .name = "CSimpleVoiceRecognitionEngine",
    .wraps = &scriptTypeOf<Recognition>,
    .methods = recognitionMethods,
};

}  // namespace engine
