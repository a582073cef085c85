#include "renderer/programs/shaderCode.h"

#include "base/log.h"

namespace engine {

void InsertShaderCode(std::string& text, const std::string& code, const std::string& marker) {
    const size_t place = text.find(marker);
    if (place == std::string::npos) {
        logDebugError("ERROR: InsertShaderCode can not get: %s", marker.c_str());
        return;
    }
    text.insert(place, code);
}

namespace {

// In these texts '@' stands for the number of the light.
struct LightKind {
    const char* name;
    const char* vertexCode;
    const char* fragmentCode;  // gives toLight, lightColor and attenuation
};

constexpr LightKind lightKinds[] = {
    {"DIR", nullptr, R"(
vec3 toLight = -normalize(u_DirLightSourceDirection[@] * 2.0);
vec3 lightColor = u_DirLightSourceColor[@];
float attenuation = 1.0;
)"},
    {"PT", "\nv_vertexToPointLightDirection[@] = u_PointLightSourcePosition[@] - ePosition;", R"(
vec3 toLight = normalize(v_vertexToPointLightDirection[@]);
vec3 lightColor = u_PointLightSourceColor[@];
vec3 range = v_vertexToPointLightDirection[@] * u_PointLightSourceRangeInverse[@];
float attenuation = clamp(1.0 - dot(range, range), 0.0, 1.0);
)"},
    {"SPOT", "\nv_vertexToSpotLightDirection[@] = u_SpotLightSourcePosition[@] - ePosition;", R"(
vec3 toLight = normalize(v_vertexToSpotLightDirection[@]);
vec3 lightColor = u_SpotLightSourceColor[@];
vec3 range = v_vertexToSpotLightDirection[@] * u_SpotLightSourceRangeInverse[@];
float attenuation = clamp(1.0 - dot(range, range), 0.0, 1.0);
float spotCos = dot(normalize(u_SpotLightSourceDirection[@] * 2.0), -toLight);
attenuation *= smoothstep(u_SpotLightSourceOuterAngleCos[@], u_SpotLightSourceInnerAngleCos[@], spotCos);
attenuation = clamp(attenuation, 0.0, 1.0);
)"},
};

constexpr char plainLight[] = "combinedColor.rgb += computeLighting(normal, toLight, lightColor, attenuation);\n";

constexpr char highlight[] = R"(
vec3 toEye = normalize(u_eyeWorldPos - v_worldPos);
#ifdef OLD_PHONG
float facing = dot(reflect(-toLight, normal), toEye);
#else
float facing = dot(normal, normalize(toLight + toEye));
#endif
vec3 specular = vec3(pow(max(facing, 0.0), u_specPower) * u_specIntensity);
#ifdef USE_SPECULAR_TEX
specular *= texture2D(u_specularTex, v_texCoord).rgb;
#endif
combinedColor.rgb += attenuation * (lightColor * max(dot(normal, toLight), 0.0) + specular);
)";

std::string forLight(std::string code, int light) {
    const std::string number = std::to_string(light);
    for (size_t at = code.find('@'); at != std::string::npos; at = code.find('@', at)) code.replace(at, 1, number);
    return code;
}

std::string fragmentBlock(const LightKind& kind, int light, const std::string& shading) {
    return "\n{" + forLight(kind.fragmentCode, light) + shading + "}";
}

}  // namespace

void generateLightCode(unsigned lightCounts, std::string& vertexText, std::string& fragmentText) {
    std::string shading = "#ifdef USE_SPECULAR" + std::string(highlight) + "#else\n" + plainLight + "#endif\n";
    for (const LightKind& kind : lightKinds) {
        const int count = lightCounts & 0xFF;
        lightCounts >>= 8;
        if (count == 0) continue;

        const std::string anchor = std::string("\n#ifdef ") + kind.name;
        if (kind.vertexCode) {
            std::string code;
            for (int light = 0; light < count; ++light) code += forLight(kind.vertexCode, light);
            InsertShaderCode(vertexText, code, anchor + "_LIGHT_N_END");
        }
        InsertShaderCode(fragmentText, fragmentBlock(kind, 0, shading), anchor + "_LIGHT_0_END");
        shading = plainLight;
        if (count == 1) continue;

        std::string others;
        for (int light = 1; light < count; ++light) others += fragmentBlock(kind, light, shading);
        InsertShaderCode(fragmentText, others, anchor + "_LIGHT_N_END");
    }
}

}  // namespace engine
