#include <algorithm>

#include "bindings/voice/answering.h"
#include "script/ScriptType.h"
#include "voice/messages/SimpleSpeechEngine.h"
#include "voice/messages/voiceFiles.h"

namespace engine {

template <FixedText Operation, auto Function, PyObject* (*OnError)() = logAndNone, typename... Keywords>
static constexpr ScriptMethod speech(const char* name, Keywords... keywords) {
    return answeringMethod<"SimpleSpeechEngine", Operation, Function, OnError>(name, keywords...);
}

/// A method without arguments.
template <FixedText Operation, auto Member>
static constexpr ScriptMethod simple(const char* name) {
    return method<"SimpleSpeechEngine", Operation, [](SimpleSpeechEngine& s) { return (s.*Member)(); }>(name);
}

template <FixedText Operation, int Value>
static constexpr ScriptMethod fixed(const char* name) {
    return method<"SimpleSpeechEngine", Operation, [](SimpleSpeechEngine&) { return Value; }>(name);
}

template <void (SimpleSpeechEngine::*Setter)(ScriptCallback)>
static void setCallback(SimpleSpeechEngine& engine, PyObject* callable) {
    (engine.*Setter)(ScriptCallback(callable));
}

static bool startPlay(SimpleSpeechEngine& engine, const char* path, Opt<float> ratio) {
    return engine.startPlay(path, std::clamp<float>(ratio, 0, 1));
}

static float getFileLength(SimpleSpeechEngine&, const char* path) {
    return platform_getFileLength(path);
}

static PyObject* logAndNoLength() {
    ReportPyError();
    return toScript(0.0);
}

template <typename Argument>
static void ignore(Argument) {}

static int zero() {
    return 0;
}

static constexpr ScriptMethod speechMethods[] = {
    function<SimpleSpeechEngine::getInstance>("GetInstance"),
    function<SimpleSpeechEngine::destroyInstance>("Destroy"),
    simple<"getSpeechStatus", &SimpleSpeechEngine::getSpeechStatus>("GetSpeechStatus"),
    simple<"getErrorCode", &SimpleSpeechEngine::getErrorCode>("GetErrorCode"),
    simple<"clear", &SimpleSpeechEngine::clear>("Clear"),

    // Recording.
    speech<"startRecord", [](SimpleSpeechEngine& s, const char* path) { return s.startRecord(path); }, logAndZero>(
        "StartRecord(file)"),
    speech<"endRecord", [](SimpleSpeechEngine& s) { return s.endRecord(true); }, logAndZero>("EndRecord"),
    speech<"endRecord", [](SimpleSpeechEngine& s) { return s.endRecord(false); }, logAndZero>("EndRecordNotSave"),
    speech<"endRecordEx", [](SimpleSpeechEngine& s) { return s.endRecordEx(false); }, logAndZero>("EndRecordNotSaveEx"),
    simple<"getRecordTime", &SimpleSpeechEngine::getRecordTime>("GetRecordTime"),
    simple<"getRecordVolume", &SimpleSpeechEngine::getRecordVolume>("GetRecordVolume"),
    simple<"getRecordingFile", &SimpleSpeechEngine::getRecordingFile>("GetRecordingFile"),
    speech<"setRecordCallBack", setCallback<&SimpleSpeechEngine::setRecordCallBack>>("SetRecordCallBack(callback)"),

    // Playing.
    speech<"startPlay", startPlay, logAndZero>("StartPlay(file)", "ratio"),
    simple<"endPlay", &SimpleSpeechEngine::endPlay>("EndPlay"),
    simple<"pausePlay", &SimpleSpeechEngine::pausePlay>("PausePlay"),
    simple<"continuePlay", &SimpleSpeechEngine::continuePlay>("ContinuePlay"),
    simple<"getPlayingFile", &SimpleSpeechEngine::getPlayingFile>("GetPlayingFile"),
    speech<"setPlayVolume", [](SimpleSpeechEngine& s, float volume) { s.setPlayVolume(volume); }>(
        "SetPlayVolume(volume)"),
    simple<"getPlayVolume", &SimpleSpeechEngine::getPlayVolume>("GetPlayVolume"),

    // Files.
    speech<"getAudioVersion", [](SimpleSpeechEngine&) { return voiceAudioVersion; }>("GetAudioVersion"),
    speech<"AudioVersion", [](SimpleSpeechEngine&, int version) { voiceAudioVersion = version; }>(
        "SetAudioVersion(version)"),
    speech<"getFileLength", getFileLength, logAndNoLength>("GetFileLength(file)"),
    speech<"setCheckFile", [](SimpleSpeechEngine&, int check) { SimpleSpeechEngine::setCheckFile(check); }>(
        "SetCheckFile(enabled)"),
    answeringFunction<changePcm2Amr, logAndAnswer<-100>>("ChangePcm2Amr(source, target)"),
    answeringFunction<changeMqza2Wav, logAndAnswer<-100>>("ChangeMqza2Wav(source, target)"),

    // What scripts written for telephones ask: a desktop has no permissions, audio sessions or time limit.
    speech<"setRecordPermissionCallBack", setCallback<&SimpleSpeechEngine::setRecordPermissionCallBack>>(
        "SetRecordPermissionCallBack(callback)"),
    speech<"setRecordPermissionCallBack2", setCallback<&SimpleSpeechEngine::setRecordPermissionCallBack2>>(
        "SetRecordPermissionCallBack2(callback)"),
    fixed<"requestRecordPermission", -1>("RequestRecordPermission"),
    fixed<"hasMicroPhone", 1>("HasMicroPhone"),
    fixed<"pauseRecord", 0>("PauseRecord"),
    fixed<"continueRecord", 0>("ContinueRecord"),
    fixed<"getRecordTimeLimit", -1>("GetRecordTimeLimit"),
    fixed<"setUseRtSpeech", 0>("SetUseRtSpeech"),
    speech<"setUseRtSpeechEx", [](SimpleSpeechEngine&, int) { return 0; }, logAndAnswer<-1>>(
        "SetUseRtSpeechEx(enabled)"),
    speech<"setRecordTimeLimit", [](SimpleSpeechEngine&, int) {}>("SetRecordTimeLimit(time)"),
    speech<"SetChangeSession", [](SimpleSpeechEngine&, bool) {}>("SetChangeSession(enabled)"),
    answeringFunction<ignore<const char*>>("SetRecordPermissionTitle(text)"),
    answeringFunction<ignore<const char*>>("SetRecordPermissionMessage(text)"),
    answeringFunction<ignore<const char*>>("SetRecordPermissionButton(text)"),
    answeringFunction<ignore<bool>>("SetResumeBackgroundMusicAfterSpeech(enabled)"),
    answeringFunction<ignore<int>>("SetOpenalRestartFlag(flag)"),
    function<zero>("IsOtherAudioPlaying"),
    function<zero>("NotifyOtherAudioPlay"),
    function<zero>("RecordPermission"),
};

extern ScriptType cSpeechEngine;
ScriptType cSpeechEngine{
    .name = "CSimpleSpeechEngine",
    .wraps = &scriptTypeOf<SimpleSpeechEngine>,
    .methods = speechMethods,
};

}  // namespace engine
