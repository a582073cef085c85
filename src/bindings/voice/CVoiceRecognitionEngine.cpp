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
static constexpr ScriptMethod recognitionMethod(const char* name) {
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
    recognitionMethod<"startVR", [](Recognition& r, Text path) { return r.startVR(path); }, logAndAnswer<0>>(
        "StartVR(file)"),
    recognitionMethod<"getVRStatus", [](Recognition& r, Text path) { return r.getVRStatus(path); }, logAndAnswer<0>>(
        "GetVRStatus(file)"),
    method<"SimpleVoiceRecognitionEngine", "getVRResult",
           [](Recognition& r, Text path) { return r.getVRResult(path); }>("GetVRResult(file)"),
    recognitionMethod<"getVRError", [](Recognition& r) { return r.getVRError(); }>("GetVRError"),
    recognitionMethod<"removeVR", removeVR, logAndAnswer<0>>("RemoveVR(file)"),

    answeringFunction<[] { return Recognition::vrSelect; }>("GetVrSelect"),
    answeringFunction<[](int service) { Recognition::vrSelect = service; }>("SetVrSelect(service)"),
    answeringFunction<[] { return Recognition::vrType; }>("GetVrType"),
    answeringFunction<[](int form) { Recognition::vrType = form; }>("SetVrType(form)"),

    recognitionMethod<"getVrTimeLimit", [](Recognition&) { return Recognition::getSelected().timeLimit * 1000; }>(
        "GetVRTimeLimit"),
    recognitionMethod<"setVrTimeLimit", setTimeLimit>("SetVRTimeLimit(milliseconds)"),
    recognitionMethod<"setLan", setLanguage, logAndAnswer<0>>("SetLan(language)"),
    recognitionMethod<"getCuid", [](Recognition&) { return Recognition::getSelected().cuid; }>("GetCuid"),
    recognitionMethod<"setCuid", [](Recognition&, Text id) { Recognition::getSelected().cuid = id; }>("SetCuid(id)"),
    recognitionMethod<"getVrUrl", getVrUrl>("GetVrUrl"),
    recognitionMethod<"setVrUrl", setVrUrl>("SetVrUrl(url)"),

    recognitionMethod<"getTokenTime", [](Recognition&) { return Cloud::getInstance()->getTokenTime(); }>(
        "GetTokenTime"),
    recognitionMethod<"setTokenTime", [](Recognition&, int64_t time) { Cloud::getInstance()->setTokenTime(time); }>(
        "SetTokenTime(time)"),
    recognitionMethod<"getToken", getOfCloud<&Cloud::token>>("GetToken"),
    recognitionMethod<"setToken", setOfCloud<&Cloud::token>>("SetToken(token)"),
    recognitionMethod<"getUrl", getOfCloud<&Cloud::url>>("GetUrl"),
    recognitionMethod<"setUrl", setOfCloud<&Cloud::url>>("SetUrl(url)"),
    recognitionMethod<"getClientId", getOfCloud<&Cloud::clientId>>("GetClientId"),
    recognitionMethod<"setClientId", setOfCloud<&Cloud::clientId>>("SetClientId(id)"),
    recognitionMethod<"getClientSecret", getOfCloud<&Cloud::clientSecret>>("GetClientSecret"),
    recognitionMethod<"setClientSecret", setOfCloud<&Cloud::clientSecret>>("SetClientSecret(secret)"),
    recognitionMethod<"getClientUrl", getOfCloud<&Cloud::clientUrl>>("GetClientUrl"),
    recognitionMethod<"setClientUrl", setOfCloud<&Cloud::clientUrl>>("SetClientUrl(url)"),

    answeringFunction<getOfDictation<&NuanceEngine::appId>>("GetVrAppId"),
    answeringFunction<setOfDictation<&NuanceEngine::appId>>("SetVrAppId(id)"),
    answeringFunction<getOfDictation<&NuanceEngine::appKey>>("GetVrAppKey"),
    answeringFunction<setOfDictation<&NuanceEngine::appKey>>("SetVrAppKey(key)"),
};

ScriptType cVoiceRecognitionEngine{
    .name = "CSimpleVoiceRecognitionEngine",
    .wraps = &scriptTypeOf<Recognition>,
    .methods = recognitionMethods,
};

}  // namespace engine
