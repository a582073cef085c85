#include "bindings/model/modelArguments.h"
#include "model/lights/GlobalEffectManager.h"

namespace engine {

extern ScriptType screenEffects;

static Vec3 asVector(Color3B bytes) {
    const Color4F color(bytes);
    return {color.r, color.g, color.b};
}

static void setShadowColor(GlobalEffectManager& manager, Color3B bytes, Opt<uint8_t, 255> alpha) {
    const Vec3 color = asVector(bytes);
    manager.setShadowColor({color.x, color.y, color.z, static_cast<float>(alpha) / 255});
}

static void setFogParams(GlobalEffectManager& manager, Color3B color, Opt<int> equation, Opt<float, 1000.f> start,
                         Opt<float, 4000.f> end, Opt<float, 0.03f> density) {
    manager.setFogParams({asVector(color), equation, start, end, density});
}

template <FixedText Name, auto Operation, typename Value>
static constexpr ScriptMethod globalEffectSetter() {
    return method<"GlobalEffectManager", Name,
                  [](GlobalEffectManager& manager, Value value) { (manager.*Operation)(value); }>(Name.text);
}

static constexpr ScriptMethod globalEffectMethods[] = {
    function<[] { return GlobalEffectManager::getInstance(); }>("GetInstance"),
    globalEffectSetter<"SetShadowType(kind)", &GlobalEffectManager::setShadowType, uint8_t>(),
    globalEffectSetter<"SetShadowTextureSize(width, height)", &GlobalEffectManager::setShadowTextureSize, Size>(),
    globalEffectSetter<"SetShadowFadeFactor(factor)", &GlobalEffectManager::setShadowFadeFactor, float>(),
    globalEffectSetter<"SetShadowGroundHeight(height)", &GlobalEffectManager::setShadowGroundHeight, float>(),
    globalEffectSetter<"SetShadowGroundDir(x, y, z)", &GlobalEffectManager::setShadowGroundDir, Vec3>(),
    globalEffectSetter<"SetShadowMinimunDrawDistance(distance)", &GlobalEffectManager::setShadowMinimunDrawDistance,
                       float>(),
    method<"GlobalEffectManager", "SetShadowColor", setShadowColor>("SetShadowColor(red, green, blue)", "alpha"),
    method<"GlobalEffectManager", "SetShadowTargetCameraFlag",
           [](GlobalEffectManager& manager, uint8_t bit) { manager.setShadowTargetCameraFlag(flagOfBit(bit)); }>(
        "SetShadowTargetCameraFlag(camera)"),
    method<"GlobalEffectManager", "SetFogParams", setFogParams>("SetFogParams(red, green, blue)", "equation",
                                                                "fogStart", "fogEnd", "density"),
};

extern ScriptType cGlobalEffectManager;
ScriptType cGlobalEffectManager{
    .name = "CGlobalEffectManager",
    .wraps = &scriptTypeOf<GlobalEffectManager>,
    .methods = globalEffectMethods,
    .ancestor = &screenEffects,
};

}  // namespace engine
