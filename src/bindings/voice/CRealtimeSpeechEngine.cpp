#include "base/log.h"
#include "bindings/voice/answering.h"
#include "script/ScriptType.h"
#include "voice/link/RealtimeSpeechEngine.h"

namespace engine {

using Speech = RealtimeSpeechEngine;

template <FixedText Operation, auto Function, PyObject* (*OnError)() = logAndNone>
static constexpr ScriptMethod operation(const char* name) {
    return answeringMethod<"RealtimeSpeechEngine", Operation, Function, OnError>(name);
}

// --- Settings ---

template <FixedText Operation, auto Field>
static constexpr ScriptMethod getter(const char* name) {
    return operation<Operation, [](Speech& speech) { return speech.*Field; }>(name);
}

template <FixedText Operation, int Speech::*Field>
static void setNumber(Speech& speech, int value) {
    log("%s=%d", Operation.text, value);
    speech.*Field = value;
}

template <FixedText Operation, std::string Speech::*Field>
static void setText(Speech& speech, const char* value) {
    log("%s=%s", Operation.text, Field == &Speech::password ? "***" : value);
    speech.*Field = value;
}

template <FixedText Operation, int Speech::*Field>
static constexpr ScriptMethod numberSetter(const char* name) {
    return operation<Operation, setNumber<Operation, Field>>(name);
}

template <FixedText Operation, std::string Speech::*Field>
static constexpr ScriptMethod textSetter(const char* name) {
    return operation<Operation, setText<Operation, Field>>(name);
}

/// Entries that are not a text and a number are skipped.
static int setAudioServerList(Speech& speech, PyObject* dictionary) {
    log("RealtimeSpeechEngine_SetAudioServerList");
    std::map<std::string, int> servers;
    PyObject *name, *weight;
    for (Py_ssize_t at = 0; PyDict_Next(dictionary, &at, &name, &weight);) {
        if (PyString_Check(name) && PyInt_Check(weight)) servers[PyString_AS_STRING(name)] = PyInt_AS_LONG(weight);
    }
    return speech.setAudioServerList(std::move(servers));
}

// --- What needs live voice, which a desktop lacks ---

template <typename... Arguments>
static int notAvailable(Speech&, Arguments...) {
    return Speech::NOT_AVAILABLE;
}

/// `WrongArguments` is the answer to those.
template <FixedText Operation, int WrongArguments = -1, typename... Arguments>
static constexpr ScriptMethod refused(const char* name) {
    return operation<Operation, notAvailable<Arguments...>, logAndAnswer<WrongArguments>>(name);
}

template <FixedText Operation>
static int refuseAloud(Speech&) {
    log("RealtimeSpeechEngine::%s start", Operation.text);
    log("RealtimeSpeechEngine::%s end=%d", Operation.text, Speech::NOT_AVAILABLE);
    return Speech::NOT_AVAILABLE;
}

static int switchSpeaker(Speech&, int) {
    log("resumePlay");
    return Speech::NOT_AVAILABLE;
}

static PyObject* getAudioServerList(Speech&) {
    log("RealtimeSpeechEngine_GetAudioServerList");
    log("RealtimeSpeechEngine::getAudioServerList");
    logError("getAudioServerList platform_getAudioServerList err=%d", Speech::NOT_AVAILABLE);
    return PyDict_New();
}

static int setAudioManagerMode(Speech&, int mode) {
    log("RealtimeSpeechEngine::setAudioManagerMode=%d", mode);
    return Speech::NOT_AVAILABLE;
}

static int setHeartBeatOverTime(Speech&, int) {
    return 0;
}

static constexpr ScriptMethod liveSpeechMethods[] = {
    function<[] { return Speech::getInstance(); }>("GetInstance"),
    function<[] {}>("Destroy"),  // The engine and its settings stay.

    getter<"getGameServerId", &Speech::gameServerId>("GetGameServerId"),
    numberSetter<"setGameServerId", &Speech::gameServerId>("SetGameServerId(id)"),
    getter<"getChannelServerId", &Speech::channelServerId>("GetChannelServerId"),
    numberSetter<"setChannelServerId", &Speech::channelServerId>("SetChannelServerId(id)"),
    getter<"getChannelId", &Speech::channelId>("GetChannelId"),
    numberSetter<"setChannelId", &Speech::channelId>("SetChannelId(id)"),
    getter<"getIp", &Speech::ip>("GetIp"),
    textSetter<"setIp", &Speech::ip>("SetIp(host)"),
    getter<"getPort", &Speech::port>("GetPort"),
    numberSetter<"setPort", &Speech::port>("SetPort(port)"),
    getter<"getPassword", &Speech::password>("GetPassword"),
    textSetter<"setPassword", &Speech::password>("SetPassword(password)"),
    getter<"getUsername", &Speech::username>("GetUsername"),
    textSetter<"setUsername", &Speech::username>("SetUsername(name)"),
    getter<"getNetType", &Speech::netType>("GetNetType"),
    operation<"setNetType", [](Speech& speech, int type) { speech.netType = type; }>("SetNetType(kind)"),
    operation<"setAudioServerList", setAudioServerList, logAndAnswer<-1>>("SetAudioServerList(servers)"),
    operation<"getAudioServerList", getAudioServerList>("GetAudioServerList"),

    operation<"startSpeech", [](Speech& speech) { return speech.startSpeech(); }>("StartSpeech"),
    operation<"stopSpeech", [](Speech& speech) { return speech.stopSpeech(); }>("StopSpeech"),
    operation<"pauseSpeech", refuseAloud<"pauseSpeech">>("PauseSpeech"),
    operation<"resumeSpeech", refuseAloud<"resumeSpeech">>("ResumeSpeech"),
    operation<"getCurrentSpeaker", [](Speech&) { return ""; }>("GetCurrentSpeaker"),
    operation<"getCurrentSpeakers", [](Speech&) { return PyList_New(0); }>("GetCurrentSpeakers"),
    operation<"getFileVersion", [](Speech&) { return "0000"; }>("GetFileVersion"),
    operation<"setAudioManagerMode", setAudioManagerMode, logAndAnswer<-1>>("SetAudioManagerMode(mode)"),
    operation<"setHeartBeatOverTime", setHeartBeatOverTime, logAndAnswer<-1>>("SetHeartBeatOverTime(time)"),
    operation<"setHeartBeatOverTime", setHeartBeatOverTime, logAndAnswer<-1>>("SetHeartbitOverTime(time)"),
    operation<"setAudioPacketTimeout", [](Speech&, int) {}>("SetAudioPacketTimeout(time)"),
    refused<"pausePlay">("PausePlay"),
    refused<"resumePlay">("ResumePlay"),
    refused<"pauseRecord">("PauseRecord"),
    refused<"resumeRecord">("ResumeRecord"),
    refused<"getSpeechStatus">("GetSpeechStatus"),
    operation<"switchSpeaker", switchSpeaker, logAndAnswer<-101>>("SwitchSpeaker(speaker)"),
    refused<"adjustRecordVolume", -102, float>("AdjustRecordVolume(volume)"),
    refused<"adjustPlayVolume", -103, int, int, float>("AdjustPlayVolume(number1, number2, volume)"),
    refused<"getUserCurrentVolume", 0, int>("GetUserCurrentVolume(user)"),
    refused<"getCurrentRecordVolume">("GetCurrentRecordVolume"),
    refused<"setAudioRoute", 2, int>("SetAudioRoute(route)"),
    refused<"getAuthState">("GetAuthState"),
    refused<"setAuthTimeout", -1, int>("SetAuthTimeout(time)"),
    refused<"getHeartBeatState">("GetHeartBeatState"),
    refused<"getHeartBeatState">("GetHeartBitState"),
    refused<"getAudioPacketState">("GetAudioPacketState"),
};

ScriptType cRealtimeSpeechEngine{
    .name = "CRealtimeSpeechEngine",
    .wraps = &scriptTypeOf<Speech>,
    .methods = liveSpeechMethods,
};

}  // namespace engine
