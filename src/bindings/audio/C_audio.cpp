#include "audio/SimpleAudioEngine.h"
#include "bindings/audio/modules.h"
#include "script/ScriptModule.h"
#include "script/ScriptType.h"

namespace engine {

using Audio = SimpleAudioEngine;

/// A method that hands its arguments to the engine's operation as they are.
template <auto Member>
struct Forward;
template <typename Result, typename... Parameters, Result (Audio::*Member)(Parameters...)>
struct Forward<Member> {
    static Result call(Audio& audio, Parameters... arguments) { return (audio.*Member)(arguments...); }
};
template <FixedText Operation, auto Member>
static constexpr ScriptMethod forward(const char* name) {
    return method<"SimpleAudioEngine", Operation, Forward<Member>::call>(name);
}

static unsigned playEffect(Audio& audio, const std::string& name, Opt<float, 1> pitch, Opt<float, 0> pan,
                           Opt<float, 1> gain, Opt<bool> loop) {
    return audio.playEffect(name, loop, pitch, pan, gain);
}

static constexpr ScriptMethod audioMethods[] = {
    function<[] { return Audio::getInstance(); }>("GetInstance"),
    method<"SimpleAudioEngine", "Destroy", [](Audio&, AnyArguments) { Audio::end(); }>("Destroy"),

    forward<"preloadBackgroundMusic", &Audio::preloadBackgroundMusic>("PreloadBackgroundMusic(file)"),
    forward<"playBackgroundMusic", &Audio::playBackgroundMusic>("PlayBackgroundMusic(file, loop)"),
    // The music stays loaded whatever the flag says.
    method<"SimpleAudioEngine", "stopBackgroundMusic", [](Audio& audio, bool) { audio.stopBackgroundMusic(); }>(
        "StopBackgroundMusic(release)"),
    forward<"pauseBackgroundMusic", &Audio::pauseBackgroundMusic>("PauseBackgroundMusic"),
    forward<"resumeBackgroundMusic", &Audio::resumeBackgroundMusic>("ResumeBackgroundMusic"),
    forward<"rewindBackgroundMusic", &Audio::rewindBackgroundMusic>("RewindBackgroundMusic"),
    forward<"willPlayBackgroundMusic", &Audio::willPlayBackgroundMusic>("WillPlayBackgroundMusic"),
    forward<"isBackgroundMusicPlaying", &Audio::isBackgroundMusicPlaying>("IsBackgroundMusicPlaying"),
    forward<"getBackgroundMusicVolume", &Audio::getBackgroundMusicVolume>("GetBackgroundMusicVolume"),
    forward<"setBackgroundMusicVolume", &Audio::setBackgroundMusicVolume>("SetBackgroundMusicVolume(volume)"),

    forward<"getEffectsVolume", &Audio::getEffectsVolume>("GetEffectsVolume"),
    forward<"setEffectsVolume", &Audio::setEffectsVolume>("SetEffectsVolume(volume)"),
    forward<"SetSingleEffectVolume", &Audio::setSingleEffectVolume>("SetSingleEffectVolume(effect, volume)"),
    method<"SimpleAudioEngine", "playEffect", playEffect>("PlayEffect(file)", "pitch", "pan", "gain", "loop"),
    forward<"stopEffect", &Audio::stopEffect>("StopEffect(effect)"),
    forward<"preloadEffect", &Audio::preloadEffect>("PreloadEffect(file)"),
    forward<"unloadEffect", &Audio::unloadEffect>("UnloadEffect(file)"),
    forward<"stopAllEffects", &Audio::stopAllEffects>("StopAllEffects"),
    forward<"pauseEffect", &Audio::pauseEffect>("PauseEffect(effect)"),
    forward<"pauseAllEffects", &Audio::pauseAllEffects>("PauseAllEffects"),
    forward<"resumeEffect", &Audio::resumeEffect>("ResumeEffect(effect)"),
    forward<"resumeAllEffects", &Audio::resumeAllEffects>("ResumeAllEffects"),
    forward<"RemoveUnusedEffects", &Audio::removeUnusedEffects>("RemoveUnusedEffects"),

    // A desktop has no audio session.
    method<"SimpleAudioEngine", "AudioSessionInterrupted", [](Audio&) {}>("AudioSessionInterrupted"),
    method<"SimpleAudioEngine", "AudioSessionResumed", [](Audio&) {}>("AudioSessionResumed"),
};

static ScriptType cSimpleAudioEngine{
    .name = "CSimpleAudioEngine",
    .wraps = &scriptTypeOf<Audio>,
    .methods = audioMethods,
};

void makeAudioModule() {
    if (PyObject* module = makeScriptModule("C_audio", {})) cSimpleAudioEngine.addTo(module, "CAudioEngine");
}

}  // namespace engine
