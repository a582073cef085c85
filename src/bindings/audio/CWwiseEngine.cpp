#include "audio/banks/WwiseEngine.h"
#include "bindings/audio/labelled.h"
#include "script/ScriptType.h"

namespace engine {

template <int (WwiseEngine::*Setter)(const std::string&)>
static uint32_t set(WwiseEngine& engine, const std::string& text) {
    return static_cast<uint32_t>((engine.*Setter)(text));
}

template <FixedText Label, FixedText Operation, auto Function>
static constexpr ScriptMethod setter(const char* name) {
    return forgivingEntry<MethodEntry<"WwiseEngine", Operation, Function>, logLabelAnd<Label>>(name);
}

static uint32_t refuseBankPath(WwiseEngine&, const char*) {
    return REFUSED;
}

template <FixedText Line>
static int onlyLog() {
    log("%s", Line.text);
    return 0;
}

static constexpr ScriptMethod engineMethods[] = {
    labelled<"", WwiseEngine::getInstance>("GetInstance"),
    labelled<"", WwiseEngine::destroyInstance>("Destroy"),
    method<"WwiseEngine", "render", [](WwiseEngine& engine, AnyArguments) { engine.render(); }>("RenderAudio"),
    // The first two do the same: the path given last is searched first.
    setter<"WwiseEngine_SetBasePath", "setBasePath", set<&WwiseEngine::addBasePath>>("SetBasePath(folder)"),
    setter<"WwiseEngine_AddBasePath", "addBasePath", set<&WwiseEngine::addBasePath>>("AddBasePath(folder)"),
    setter<"", "setBankPath", refuseBankPath>("SetBankPath(folder)"),
    setter<"WwiseEngine_SetCurrentLanguage", "setCurrentLanguage", set<&WwiseEngine::setCurrentLanguage>>(
        "SetCurrentLanguage(language)"),
    setter<"WwiseEngine_SetInitBnk", "setInitBnk", set<&WwiseEngine::setInitBnk>>("SetInitBnk(file)"),

    // A desktop has no audio session, and tells nothing of what other programs play.
    labelled<"WwiseEngine_SetAudioSessionCategoryOption", [](int, int) { return 1; }>(
        "SetAudioSessionCategoryOption(category, option)"),
    labelled<"", [] { return 0; }>("IsOtherAudioPlaying"),
    labelled<"", onlyLog<"WwiseEngine::resumeOtherAudio">>("ResumeOtherAudio"),
    labelled<"", onlyLog<"WwiseEngine::resumeWwise">>("ResumeWwise"),
};

extern ScriptType cWwiseEngine;
ScriptType cWwiseEngine{
    .name = "CWwiseEngine",
    .wraps = &scriptTypeOf<WwiseEngine>,
    .methods = engineMethods,
};

}  // namespace engine
