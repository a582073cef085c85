#include "bindings/model/modelArguments.h"
#include "model/lights/GlobalEffectManager.h"

namespace engine {

extern ScriptType screenEffects;

using Manager = GlobalEffectManager;

static Vec3 asVector(Color3B bytes) {
    const Color4F color(bytes);
    return {color.r, color.g, color.b};
}

static void setShadowColor(Manager& manager, Color3B bytes, Opt<uint8_t, 255> alpha) {
    const Vec3 color = asVector(bytes);
    manager.setShadowColor({color.x, color.y, color.z, static_cast<float>(alpha) / 255});
}

static void setFogParams(Manager& manager, Color3B color, Opt<int> equation, Opt<float, 1000.f> start,
                         Opt<float, 4000.f> end, Opt<float, 0.03f> density) {
    manager.setFogParams({asVector(color), equation, start, end, density});
}

template <FixedText Name, auto Operation, typename Value>
static constexpr ScriptMethod setter() {
    return method<"GlobalEffectManager", Name, [](Manager& manager, Value value) { (manager.*Operation)(value); }>(
        Name.text);
}

static constexpr ScriptMethod managerMethods[] = {
    function<[] { return Manager::getInstance(); }>("GetInstance"),
    setter<"SetShadowType", &Manager::setShadowType, uint8_t>(),
    setter<"SetShadowTextureSize", &Manager::setShadowTextureSize, Size>(),
    setter<"SetShadowFadeFactor", &Manager::setShadowFadeFactor, float>(),
    setter<"SetShadowGroundHeight", &Manager::setShadowGroundHeight, float>(),
    setter<"SetShadowGroundDir", &Manager::setShadowGroundDir, Vec3>(),
    setter<"SetShadowMinimunDrawDistance", &Manager::setShadowMinimunDrawDistance, float>(),
    method<"GlobalEffectManager", "SetShadowColor", setShadowColor>("SetShadowColor", "alpha"),
    method<"GlobalEffectManager", "SetShadowTargetCameraFlag",
           [](Manager& manager, uint8_t bit) { manager.setShadowTargetCameraFlag(flagOfBit(bit)); }>(
        "SetShadowTargetCameraFlag"),
    method<"GlobalEffectManager", "SetFogParams", setFogParams>("SetFogParams", "equation", "fogStart", "fogEnd",
                                                                "density"),
};

extern ScriptType cGlobalEffectManager;
ScriptType cGlobalEffectManager{
    .name = "CGlobalEffectManager",
    .wraps = &scriptTypeOf<Manager>,
    .methods = managerMethods,
    .ancestor = &screenEffects,
};

}  // namespace engine
