#include <algorithm>

#include "bindings/voice/answering.h"
#include "script/ScriptType.h"
#include "voice/messages/SimpleSpeechEngine.h"
#include "voice/messages/voiceFiles.h"

namespace engine {

using Speech = SimpleSpeechEngine;

template <FixedText Operation, auto Function, PyObject* (*OnError)() = logAndNone, typename... Keywords>
static constexpr ScriptMethod speech(const char* name, Keywords... keywords) {
    return answeringMethod<"SimpleSpeechEngine", Operation, Function, OnError>(name, keywords...);
}

/// A method without arguments.
template <FixedText Operation, auto Member>
static constexpr ScriptMethod simple(const char* name) {
    return method<"SimpleSpeechEngine", Operation, [](Speech& s) { return (s.*Member)(); }>(name);
}

template <FixedText Operation, int Value>
static constexpr ScriptMethod fixed(const char* name) {
    return method<"SimpleSpeechEngine", Operation, [](Speech&) { return Value; }>(name);
}

template <void (Speech::*Setter)(ScriptCallback)>
static void setCallback(Speech& engine, PyObject* callable) {
    (engine.*Setter)(ScriptCallback(callable));
}

static bool startPlay(Speech& engine, const char* path, Opt<float> ratio) {
    return engine.startPlay(path, std::clamp<float>(ratio, 0, 1));
}

static float getFileLength(Speech&, const char* path) {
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
    function<Speech::getInstance>("GetInstance"),
    function<Speech::destroyInstance>("Destroy"),
    simple<"getSpeechStatus", &Speech::getSpeechStatus>("GetSpeechStatus"),
    simple<"getErrorCode", &Speech::getErrorCode>("GetErrorCode"),
    simple<"clear", &Speech::clear>("Clear"),

    // Recording.
    speech<"startRecord", [](Speech& s, const char* path) { return s.startRecord(path); }, logAndZero>("StartRecord"),
    speech<"endRecord", [](Speech& s) { return s.endRecord(true); }, logAndZero>("EndRecord"),
    speech<"endRecord", [](Speech& s) { return s.endRecord(false); }, logAndZero>("EndRecordNotSave"),
    speech<"endRecordEx", [](Speech& s) { return s.endRecordEx(false); }, logAndZero>("EndRecordNotSaveEx"),
    simple<"getRecordTime", &Speech::getRecordTime>("GetRecordTime"),
    simple<"getRecordVolume", &Speech::getRecordVolume>("GetRecordVolume"),
    simple<"getRecordingFile", &Speech::getRecordingFile>("GetRecordingFile"),
    speech<"setRecordCallBack", setCallback<&Speech::setRecordCallBack>>("SetRecordCallBack"),

    // Playing.
    speech<"startPlay", startPlay, logAndZero>("StartPlay", "ratio"),
    simple<"endPlay", &Speech::endPlay>("EndPlay"),
    simple<"pausePlay", &Speech::pausePlay>("PausePlay"),
    simple<"continuePlay", &Speech::continuePlay>("ContinuePlay"),
    simple<"getPlayingFile", &Speech::getPlayingFile>("GetPlayingFile"),
    speech<"setPlayVolume", [](Speech& s, float volume) { s.setPlayVolume(volume); }>("SetPlayVolume"),
    simple<"getPlayVolume", &Speech::getPlayVolume>("GetPlayVolume"),

    // Files.
    speech<"getAudioVersion", [](Speech&) { return voiceAudioVersion; }>("GetAudioVersion"),
    speech<"AudioVersion", [](Speech&, int version) { voiceAudioVersion = version; }>("SetAudioVersion"),
    speech<"getFileLength", getFileLength, logAndNoLength>("GetFileLength"),
    speech<"setCheckFile", [](Speech&, int check) { Speech::setCheckFile(check); }>("SetCheckFile"),
    answeringFunction<changePcm2Amr, logAndAnswer<-100>>("ChangePcm2Amr"),
    answeringFunction<changeMqza2Wav, logAndAnswer<-100>>("ChangeMqza2Wav"),

    // What scripts written for telephones ask: a desktop has no permissions, audio sessions or time limit.
    speech<"setRecordPermissionCallBack", setCallback<&Speech::setRecordPermissionCallBack>>(
        "SetRecordPermissionCallBack"),
    speech<"setRecordPermissionCallBack2", setCallback<&Speech::setRecordPermissionCallBack2>>(
        "SetRecordPermissionCallBack2"),
    fixed<"requestRecordPermission", -1>("RequestRecordPermission"),
    fixed<"hasMicroPhone", 1>("HasMicroPhone"),
    fixed<"pauseRecord", 0>("PauseRecord"),
    fixed<"continueRecord", 0>("ContinueRecord"),
    fixed<"getRecordTimeLimit", -1>("GetRecordTimeLimit"),
    fixed<"setUseRtSpeech", 0>("SetUseRtSpeech"),
    speech<"setUseRtSpeechEx", [](Speech&, int) { return 0; }, logAndAnswer<-1>>("SetUseRtSpeechEx"),
    speech<"setRecordTimeLimit", [](Speech&, int) {}>("SetRecordTimeLimit"),
    speech<"SetChangeSession", [](Speech&, bool) {}>("SetChangeSession"),
    answeringFunction<ignore<const char*>>("SetRecordPermissionTitle"),
    answeringFunction<ignore<const char*>>("SetRecordPermissionMessage"),
    answeringFunction<ignore<const char*>>("SetRecordPermissionButton"),
    answeringFunction<ignore<bool>>("SetResumeBackgroundMusicAfterSpeech"),
    answeringFunction<ignore<int>>("SetOpenalRestartFlag"),
    function<zero>("IsOtherAudioPlaying"),
    function<zero>("NotifyOtherAudioPlay"),
    function<zero>("RecordPermission"),
};

extern ScriptType cSpeechEngine;
ScriptType cSpeechEngine{
    .name = "CSimpleSpeechEngine",
    .wraps = &scriptTypeOf<Speech>,
    .methods = speechMethods,
};

}  // namespace engine
