#include "postprocess/PostProcessManager.h"
#include "script/ScriptType.h"

namespace engine {

static PostProcessManager& effects() {
    return *PostProcessManager::getInstance();
}

using OptMask = Opt<unsigned, 1u>;

template <void (PostProcessManager::*Disable)(bool)>
static void disable(Ref&, Opt<bool> clean) {
    (effects().*Disable)(clean);
}

static void enableBloom(Ref&, Opt<float, 10.0f> radius, Opt<float, 3.5f> sigma, Opt<float, 0.5f> amount,
                        Opt<unsigned> downScale) {
    effects().enableBloomEffect(downScale, radius, sigma, amount);
}

static void enableRadialBlur(Ref&, OptMask cameraMask, Opt<float, 2.0f> distance, Opt<float, 20.0f> strength,
                             Opt<float, 0.5f> x, Opt<float, 0.5f> y) {
    effects().enableRadialBlurEffect(static_cast<uint16_t>(cameraMask), {x, y}, distance, strength);
}

static void enableCustom(Ref&, const std::string& name, GLProgramState* state, OptMask cameraMask) {
    effects().enableCustomEffect(name, state, static_cast<uint16_t>(cameraMask));
}

static constexpr ScriptMethod screenEffectMethods[] = {
    method<"GlobalEffectManager", "EnableBloomEffect", enableBloom>("EnableBloomEffect", "radius", "sigma", "amount",
                                                                    "downScale"),
    method<"GlobalEffectManager", "DisableBloomEffect", disable<&PostProcessManager::disableBloomEffect>>(
        "DisableBloomEffect", "clean"),
    method<"GlobalEffectManager", "EnableRefractEffect",
           [](Ref&, Opt<float, 1.0f> offset) { effects().enableRefractEffect(offset); }>("EnableRefractEffect",
                                                                                         "offset"),
    method<"GlobalEffectManager", "DisableRefractEffect", disable<&PostProcessManager::disableRefractEffect>>(
        "DisableRefractEffect", "clean"),
    method<"GlobalEffectManager", "EnableRadialBlurEffect", enableRadialBlur>(
        "EnableRadialBlurEffect", "cameraMask", "sampleDist", "sampleStrength", "centerX", "centerY"),
    method<"GlobalEffectManager", "DisableRadialBlurEffect", disable<&PostProcessManager::disableRadialBlurEffect>>(
        "DisableRadialBlurEffect", "clean"),
    method<"GlobalEffectManager", "EnableFxaaEffect",
           [](Ref&, OptMask cameraMask) { effects().enableFxaaEffect(static_cast<uint16_t>(cameraMask)); }>(
        "EnableFxaaEffect", "cameraMask"),
    method<"GlobalEffectManager", "DisableFxaaEffect", disable<&PostProcessManager::disableFxaaEffect>>(
        "DisableFxaaEffect", "clean"),
    method<"GlobalEffectManager", "EnableCustomEffect", enableCustom>("EnableCustomEffect(name, shader)", "cameraMask"),
    method<"GlobalEffectManager", "DisableCustomEffect",
           [](Ref&, const std::string& name, Opt<bool> clean) { effects().disableCustomEffect(name, clean); }>(
        "DisableCustomEffect(name)", "clean"),
};

/// The share of "CGlobalEffectManager" that switches screen effects: its ancestor, and no type of its own.
extern ScriptType screenEffects;
ScriptType screenEffects{.name = "CGlobalEffectManager", .methods = screenEffectMethods};

}  // namespace engine
