#include <bit>

#include "bindings/model/modelArguments.h"
#include "math/angles.h"
#include "model/lights/lights.h"

namespace engine {

/// As Grouped, but no list will do.
template <typename T>
struct InTuple : Grouped<T> {};
template <typename T>
struct Argument<InTuple<T>> : SingleArgument<InTuple<T>> {
    static bool read(ArgumentCursor& cursor, InTuple<T>& result) {
        if (PyTuple_Check(*cursor.next)) return Argument<Grouped<T>>::read(cursor, result);
        cursor.take();
        PyErr_SetString(PyExc_TypeError, "argument must be a tuple");
        return false;
    }
};

static constexpr ScriptMethod lightMethods[] = {
    method<"BaseLight", "SetEnabled", [](BaseLight& light, bool on) { light.setEnabled(on); }>("SetEnabled(enabled)"),
    method<"BaseLight", "IsEnabled", [](BaseLight& light) { return light.isEnabled(); }>("IsEnabled"),
    method<"BaseLight", "SetLightFlag", [](BaseLight& light, int bit) { light.setLightFlag(flagOfBit(bit)); }>(
        "SetLightFlag(light)"),
    method<"BaseLight", "GetLightFlag",
           [](BaseLight& light) { return std::countr_zero(light.getLightFlag() | 1u << 16); }>("GetLightFlag"),
    method<"BaseLight", "SetIntensity", [](BaseLight& light, float value) { light.setIntensity(value); }>(
        "SetIntensity(intensity)"),
    method<"BaseLight", "GetIntensity", [](BaseLight& light) { return light.getIntensity(); }>("GetIntensity"),
    method<"BaseLight", "EnableShadow", [](BaseLight& light, bool on) { light.enableShadow(on); }>(
        "EnableShadow(enabled)"),
    method<"BaseLight", "IsShadowEnabled", [](BaseLight& light) { return light.isShadowEnabled(); }>("IsShadowEnabled"),
};

template <FixedText Class>
static constexpr ScriptMethod directionMethods[] = {
    method<Class, "SetDirection", [](AimedLight& light, Vec3 to) { light.setDirection(to); }>("SetDirection(x, y, z)"),
    method<Class, "GetDirection", [](AimedLight& light) { return light.getDirection(); }>("GetDirection"),
    method<Class, "GetDirectionInWorld", [](AimedLight& light) { return light.getDirectionInWorld(); }>(
        "GetDirectionInWorld"),
};

static constexpr ScriptMethod pointMethods[] = {
    method<"PointLight", "SetRange", [](PointLight& light, float range) { light.range = range; }>("SetRange(range)"),
    method<"PointLight", "GetRange", [](PointLight& light) { return light.range; }>("GetRange"),
};

static constexpr ScriptMethod spotMethods[] = {
    method<"SpotLight", "SetRange", [](SpotLight& light, float range) { light.range = range; }>("SetRange(range)"),
    method<"SpotLight", "GetRange", [](SpotLight& light) { return light.range; }>("GetRange"),
    method<"SpotLight", "SetInnerAngle",
           [](SpotLight& light, float degrees) { light.setInnerAngle(degrees * radiansPerDegree); }>(
        "SetInnerAngle(degrees)"),
    method<"SpotLight", "SetOuterAngle",
           [](SpotLight& light, float degrees) { light.setOuterAngle(degrees * radiansPerDegree); }>(
        "SetOuterAngle(degrees)"),
};

// Ancestors only: no module has them.
static ScriptType anyLight{.name = "CBaseLight", .methods = lightMethods, .ancestor = &cNode};
static ScriptType aimedSpot{.name = "CSpotLight", .methods = directionMethods<"SpotLight">, .ancestor = &anyLight};

template <typename Light>
static constexpr ScriptType lightType(const char* name, std::span<const ScriptMethod> methods, ScriptType& ancestor,
                                      const ScriptCreator& creator) {
    return {.name = name,
            .wraps = &scriptTypeOf<Light>,
            .methods = methods,
            .ancestor = &ancestor,
            .creator = creator,
            .creationError = name};
}

static AmbientLight* createAmbient(InTuple<Color3B> color) {
    return AmbientLight::create(color);
}
static DirectionLight* createDirectional(InTuple<Vec3> direction, InTuple<Color3B> color) {
    return DirectionLight::create(direction, color);
}
static PointLight* createPoint(InTuple<Color3B> color, float range) {
    return PointLight::create({}, color, range);
}
/// The angles are radians here, though the setters take degrees.
static SpotLight* createSpot(InTuple<Vec3> direction, InTuple<Color3B> color, float inner, float outer, float range) {
    return SpotLight::create(direction, {}, color, inner, outer, range);
}

extern ScriptType cAmbientLight, cDirectionLight, cPointLight, cSpotLight;
ScriptType cAmbientLight = lightType<AmbientLight>("CAmbientLight", {}, anyLight, creator<createAmbient>("(color)"));
ScriptType cDirectionLight = lightType<DirectionLight>("CDirectionLight", directionMethods<"DirectionLight">, anyLight,
                                                       creator<createDirectional>("(direction, color)"));
ScriptType cPointLight =
    lightType<PointLight>("CPointLight", pointMethods, anyLight, creator<createPoint>("(color, range)"));
ScriptType cSpotLight = lightType<SpotLight>(
    "CSpotLight", spotMethods, aimedSpot, creator<createSpot>("(direction, color, innerRadians, outerRadians, range)"));

}  // namespace engine
