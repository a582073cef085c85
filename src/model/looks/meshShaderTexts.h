#pragma once

// The shader of all meshes. MeshShader.cpp has the defines that choose its parts; meshUniforms.cpp feeds it.

namespace engine {

// A rigid mesh has one joint too, so that `position` is in the model's space whichever node carries it. Where nobody
// asks for that, the model-view matrix has taken the joint in.
inline constexpr char meshVertexText[] = R"(
attribute vec4 a_position;
attribute vec3 a_normal;
attribute vec4 a_tangent;
attribute vec4 a_color;
attribute vec2 a_texCoord;
attribute vec2 a_texCoord1;
attribute vec4 a_texCoord2;
attribute vec4 a_blendWeight;
attribute vec4 a_blendIndex;
uniform vec2 u_meshScroll;
uniform vec3 u_meshOutline;  // Its width in the model, and in x and y of the clip space.
uniform mat4 u_meshToGround;
uniform vec4 u_meshGround;
uniform mat4 u_lightPVMMatrix;
// GL drops what the fragment text of a variant doesn't read.
varying vec4 v_meshVertexColor;
varying vec4 v_meshCopyColor;
varying vec2 v_texCoord;
varying vec4 v_meshMapCoords;  // Of emission and normal map, as texture2D takes them.
varying vec4 v_meshCoords;  // The first and the second, with v = 0 at the bottom.
varying vec3 v_worldPos;
varying vec3 v_normal;
varying vec4 v_meshTangent;
varying vec4 v_meshInLight;
varying float v_meshDepth;

#ifdef USE_INSTANCES
attribute mat4 a_instanceMatrix;
attribute vec4 a_texCoord3;
attribute float a_BoneOffset;
uniform sampler2D u_meshBones;
uniform vec3 u_meshBonesLayout;  // Joints of a copy, joints in a line of the texture, lines.

vec4 meshJointRow(float joint, float row) {
    float number = a_BoneOffset * u_meshBonesLayout.x + joint;
    float line = floor((number + 0.5) / u_meshBonesLayout.y);
    float column = (number - line * u_meshBonesLayout.y) * 3.0 + row;
    return texture2DLod(u_meshBones, (vec2(column, line) + 0.5) / (u_meshBonesLayout.yz * vec2(3.0, 1.0)), 0.0);
}
#else
#ifdef USE_SKIN
uniform vec4 u_matrixPalette[JOINTS * 3];
#else
uniform vec4 u_matrixPalette[3];
#endif

vec4 meshJointRow(float joint, float row) {
    return u_matrixPalette[int(joint * 3.0 + row)];
}
#endif

vec4 meshRow(float row) {
#ifdef USE_SKIN
    return meshJointRow(a_blendIndex.x, row) * a_blendWeight.x + meshJointRow(a_blendIndex.y, row) * a_blendWeight.y +
           meshJointRow(a_blendIndex.z, row) * a_blendWeight.z + meshJointRow(a_blendIndex.w, row) * a_blendWeight.w;
#else
    return meshJointRow(0.0, row);
#endif
}

// The upper line of a texture comes first.
vec2 meshPlace(vec2 coords) {
    return vec2(coords.x + u_meshScroll.x, 1.0 - coords.y - u_meshScroll.y);
}

vec3 meshUnit(vec3 v) {
    return v * inversesqrt(max(dot(v, v), 1.0e-36));
}

// The rows, or columns, that turn normals where these turn positions.
mat3 meshAcross(vec3 x, vec3 y, vec3 z) {
    return mat3(cross(y, z), cross(z, x), cross(x, y)) * sign(dot(x, cross(y, z)));
}

void main() {
    vec4 position = a_position;
    vec3 meshNormal = a_normal;
    vec4 meshTangent = vec4(a_tangent.xyz, 0.0);
#ifdef USE_JOINTS
    mat4 meshRows = mat4(meshRow(0.0), meshRow(1.0), meshRow(2.0), vec4(0.0, 0.0, 0.0, 1.0));
    position = position * meshRows;
    meshNormal = meshUnit(meshNormal * meshAcross(meshRows[0].xyz, meshRows[1].xyz, meshRows[2].xyz));
    meshTangent = meshTangent * meshRows;
#endif
    mat4 meshToWorld = CC_MVMatrix;
#ifdef USE_INSTANCES
    meshToWorld = meshToWorld * a_instanceMatrix;
    v_meshCopyColor = a_texCoord3;
#endif
#ifdef USE_VERTEX_COLOR
    v_meshVertexColor = a_color;
#endif
#ifdef USE_SECOND_COORDS
    v_meshCoords = vec4(a_texCoord, a_texCoord1);
#else
    v_meshCoords = a_texCoord.xyxy;
#endif
    v_texCoord = meshPlace(a_texCoord);
#ifdef USE_MAP_COORDS
    v_meshMapCoords = vec4(meshPlace(a_texCoord2.xy), meshPlace(a_texCoord2.zw));
#endif
// A script's code
#ifdef PASS_OUTLINE
    position.xyz += meshNormal * u_meshOutline.x;
#endif
    vec4 meshInWorld = meshToWorld * position;
    v_worldPos = meshInWorld.xyz;
    v_normal = meshUnit(meshAcross(meshToWorld[0].xyz, meshToWorld[1].xyz, meshToWorld[2].xyz) * meshNormal);
#ifdef USE_NORMAL_TEX
    v_meshTangent = vec4(meshUnit((meshToWorld * meshTangent).xyz), a_tangent.w);
#endif
#ifdef USE_SHADOWMAP
    v_meshInLight = u_lightPVMMatrix * meshInWorld;
#endif
#ifdef PASS_PLANAR_SHADOW
    v_meshDepth = dot(u_meshGround, meshInWorld);
    gl_Position = CC_PMatrix * (u_meshToGround * meshInWorld);
#else
    gl_Position = CC_PMatrix * meshInWorld;
    v_meshDepth = gl_Position.z;
#endif
#ifdef PASS_OUTLINE
    vec4 meshOutwards = CC_PMatrix * vec4(v_normal, 0.0);
    vec2 meshOnScreen = (meshOutwards.xy * gl_Position.w - gl_Position.xy * meshOutwards.w) * u_meshOutline.zy;
    gl_Position.xy += meshUnit(vec3(meshOnScreen, 0.0)).xy * u_meshOutline.yz * gl_Position.w;
#endif
}
)";

inline constexpr char meshFragmentText[] = R"(
varying vec4 v_meshVertexColor;
varying vec4 v_meshCopyColor;
varying vec2 v_texCoord;
#ifdef USE_MAP_COORDS
varying vec4 v_meshMapCoords;
#else
#define v_meshMapCoords v_texCoord.xyxy
#endif
varying vec4 v_meshCoords;
varying vec3 v_worldPos;
varying vec3 v_normal;
varying vec4 v_meshTangent;
varying vec4 v_meshInLight;
varying float v_meshDepth;
uniform vec4 u_meshColor;
uniform vec4 u_meshNodeColor;
uniform vec4 u_meshAlpha;  // Is the picture premultiplied, is the result to be; is the mesh opaque, is the result?
uniform float u_meshAlphaCutoff;
uniform vec4 u_meshFlatColor;
uniform vec3 u_eyeWorldPos;

// The upper line of a texture comes first.
vec4 meshSample(sampler2D picture, vec2 place) {
    return texture2D(picture, vec2(place.x, 1.0 - place.y));
}

vec4 meshStraight(vec4 color, float isPremultiplied) {
    return vec4(color.rgb / mix(1.0, max(color.a, 0.001), isPremultiplied), color.a);
}

const vec4 meshByteSteps = vec4(1.0, 255.0, 65025.0, 16581375.0);

#ifdef USE_NORMAL_TEX
uniform sampler2D u_normalTex;
#endif

vec3 meshSurfaceNormal() {
    vec3 normal = normalize(v_normal);
#ifdef USE_NORMAL_TEX
    vec3 bump = texture2D(u_normalTex, v_meshMapCoords.zw).xyz * 2.0 - 1.0;
    vec3 tangent = v_meshTangent.xyz - normal * dot(normal, v_meshTangent.xyz);
    normal = normalize(mat3(tangent, cross(normal, tangent) * v_meshTangent.w, normal) * bump);
#endif
    return normal;
}

#ifdef USE_LIGHT
uniform vec3 u_AmbientLightSourceColor;
uniform vec3 u_DirLightSourceColor[DIR_LIGHTS];
uniform vec3 u_DirLightSourceDirection[DIR_LIGHTS];
uniform vec3 u_PointLightSourceColor[POINT_LIGHTS];
uniform vec3 u_PointLightSourcePosition[POINT_LIGHTS];
uniform float u_PointLightSourceRangeInverse[POINT_LIGHTS];
uniform vec3 u_SpotLightSourceColor[SPOT_LIGHTS];
uniform vec3 u_SpotLightSourcePosition[SPOT_LIGHTS];
uniform vec3 u_SpotLightSourceDirection[SPOT_LIGHTS];
uniform float u_SpotLightSourceRangeInverse[SPOT_LIGHTS];
uniform float u_SpotLightSourceInnerAngleCos[SPOT_LIGHTS];
uniform float u_SpotLightSourceOuterAngleCos[SPOT_LIGHTS];
uniform float u_specIntensity;
uniform float u_specPower;
uniform sampler2D u_specularTex;

vec3 computeLighting(vec3 normal, vec3 toLight, vec3 color, float attenuation) {
    return color * max(dot(normal, toLight), 0.0) * attenuation;
}

vec3 meshLight(vec3 normal) {
    vec4 combinedColor = vec4(u_AmbientLightSourceColor, 1.0);
    vec3 ePosition = v_worldPos;
    vec3 v_vertexToPointLightDirection[POINT_LIGHTS];
    vec3 v_vertexToSpotLightDirection[SPOT_LIGHTS];
// The ways to the lights
#ifdef DIR_LIGHT_0_END
#endif
#ifdef DIR_LIGHT_N_END
#endif
#ifdef PT_LIGHT_0_END
#endif
#ifdef PT_LIGHT_N_END
#endif
#ifdef SPOT_LIGHT_0_END
#endif
#ifdef SPOT_LIGHT_N_END
#endif
    return combinedColor.rgb;
}
#endif

#ifdef USE_PALETTE
uniform sampler2D u_meshTemplate;
uniform mat4 u_T_ColorR;
uniform mat4 u_T_ColorG;
uniform mat4 u_T_ColorB;
uniform vec4 u_sePos;
uniform vec3 u_meshPalette;  // Has it a template, the mode, the bloom.

vec4 meshRecolor(vec4 color) {
    vec4 parts = texture2D(u_meshTemplate, mix(u_sePos.xy, u_sePos.zw, v_texCoord));
    parts = mix(vec4(1.0, 0.0, 0.0, 1.0), parts, u_meshPalette.x);
    vec4 R = u_T_ColorR * parts;
    vec4 G = u_T_ColorG * parts;
    vec4 B = u_T_ColorB * parts;
    color.rgb = color.rgb * mat3(R.rgb, G.rgb, B.rgb) + vec3(R.a, G.a, B.a) * color.rgb;
    if (u_meshPalette.y == 1.0) color.rgb = vec3(dot(color.rgb, vec3(0.2126, 0.7152, 0.0722)));
    if (u_meshPalette.y == 2.0) color.rgb = clamp(color.rgb * (1.0 + u_meshPalette.z), 0.0, 1.0);
    return color;
}
#endif

#ifdef USE_FLOW_TEX
uniform sampler2D u_meshFlowTex;
uniform sampler2D u_meshFlowMask;
uniform vec2 u_meshFlowOffset;
uniform vec3 u_meshFlow;  // Is it premultiplied, does it add, does it take the second coordinates?

vec3 meshFlow(vec3 color) {
    vec2 place = mix(v_meshCoords.xy, v_meshCoords.zw, u_meshFlow.z);
    vec4 flow = meshStraight(meshSample(u_meshFlowTex, place + u_meshFlowOffset), u_meshFlow.x);
    float share = flow.a * meshSample(u_meshFlowMask, place).r;
    return color * (1.0 - share * (1.0 - u_meshFlow.y)) + flow.rgb * share;
}
#endif

#ifdef USE_SHADOWMAP
uniform sampler2D u_shadowpMap;
uniform vec4 u_shadowColor;
uniform vec2 u_sampleSize;
uniform float u_shadowCamFocusLen;
uniform float u_shadowFactor;

float meshShadowAt(vec3 place) {
    if (place != clamp(place, 0.0, 1.0)) return 0.0;
#ifdef USE_PACKED_DEPTH
    float nearest = dot(texture2D(u_shadowpMap, place.xy), 1.0 / meshByteSteps);
#else
    float nearest = texture2D(u_shadowpMap, place.xy).r;
#endif
    return step(nearest + 0.0002, place.z);
}

float meshShadow() {
    vec3 place = v_meshInLight.xyz * 0.5 + 0.5;
#ifdef USE_SHADOWMAP_PCF
    float share = 0.0;
    for (float y = -1.0; y <= 1.0; ++y) {
        for (float x = -1.0; x <= 1.0; ++x) share += meshShadowAt(place + vec3(vec2(x, y) * u_sampleSize, 0.0)) / 9.0;
    }
#else
    float share = meshShadowAt(place);
#endif
#ifdef USE_SHADOW_FADE_FACTOR
    share *= clamp((1.0 - distance(u_eyeWorldPos, v_worldPos) / u_shadowCamFocusLen) / u_shadowFactor, 0.0, 1.0);
#endif
    return share;
}
#endif

#ifdef USE_FOG
uniform vec3 u_fogColor;
uniform int u_fogEquation;
uniform float u_fogStart;
uniform float u_fogEnd;
uniform float u_fogDensity;

float meshClearness() {
    float thickness = u_fogDensity * v_meshDepth * 0.01;
    if (u_fogEquation == 1) return exp(-thickness);
    if (u_fogEquation == 2) return exp(-thickness * thickness);
    return (u_fogEnd - v_meshDepth) / (u_fogEnd == u_fogStart ? 0.001 : u_fogEnd - u_fogStart);
}
#endif

vec4 meshNodeColor() {
#ifdef USE_INSTANCES
    return u_meshNodeColor * v_meshCopyColor;
#else
    return u_meshNodeColor;
#endif
}

#ifdef PASS_COLOR
uniform vec3 u_meshEmission;
uniform sampler2D u_meshEmissionTex;
uniform sampler2D u_meshSecondTex;
uniform vec4 u_meshSecond;  // Tint and strength.
uniform samplerCube u_meshEnvTex;
uniform sampler2D u_meshReflectTex;
uniform float u_meshEnvMix;

vec3 meshShade(vec3 color) {
#ifdef USE_SECOND_UV
    color *= mix(vec3(1.0), meshSample(u_meshSecondTex, v_meshCoords.zw).rgb * u_meshSecond.rgb, u_meshSecond.a);
#endif
#ifdef USE_LIGHT
    color *= meshLight(meshSurfaceNormal());
#endif
#ifdef USE_ENV_TEX
    vec3 mirrored = textureCube(u_meshEnvTex, reflect(v_worldPos - u_eyeWorldPos, meshSurfaceNormal())).rgb;
    color = mix(color, mirrored, u_meshEnvMix * texture2D(u_meshReflectTex, v_texCoord).r);
#endif
#ifdef USE_FLOW_TEX
    color = meshFlow(color);
#endif
#ifdef USE_SHADOWMAP
    color *= mix(vec3(1.0), u_shadowColor.rgb, meshShadow());
#endif
#ifdef USE_EMISSION
    color += u_meshEmission * texture2D(u_meshEmissionTex, v_meshMapCoords.xy).rgb * meshNodeColor().rgb;
#endif
#ifdef USE_FOG
    color = mix(u_fogColor, color, clamp(meshClearness(), 0.0, 1.0));
#endif
    return color;
}
#endif

#ifdef PASS_OVERLAY
uniform sampler2D u_meshOverlayTex;
uniform sampler2D u_meshOverlayCull;
uniform vec4 u_meshOverlayPlace;
uniform vec4 u_meshOverlay;  // Is it premultiplied, is the result to be, does it use normals; the threshold.
uniform mat4 u_meshView;

vec4 meshOverlay() {
    vec2 place = v_meshCoords.xy;
    if (u_meshOverlay.z > 0.0) place = normalize((u_meshView * vec4(v_normal, 0.0)).xyz).xy * 0.5 + 0.5;
    place = place * u_meshOverlayPlace.xy + u_meshOverlayPlace.zw;
    if (meshSample(u_meshOverlayCull, place).a < u_meshOverlay.w) discard;
    vec4 color = meshStraight(meshSample(u_meshOverlayTex, place), u_meshOverlay.x) * u_meshFlatColor;
    return vec4(color.rgb * mix(1.0, color.a, u_meshOverlay.y), color.a);
}
#endif

void main() {
    vec4 color = meshStraight(texture2D(CC_Texture0, v_texCoord), u_meshAlpha.x);
#ifdef USE_PALETTE
    color = meshRecolor(color);
#endif
    color *= u_meshColor;
#ifdef USE_VERTEX_COLOR
    color *= v_meshVertexColor;
#endif
#ifdef USE_ALPHA_TEST
    if (color.a < u_meshAlphaCutoff) discard;
#endif
    color.a = max(color.a, u_meshAlpha.z);
    color *= meshNodeColor();  // Only now, or a model that fades would vanish halfway.
#if defined(PASS_COLOR)
    color = vec4(meshShade(color.rgb), max(color.a, u_meshAlpha.w));
// A script's code
    gl_FragColor = vec4(color.rgb * mix(1.0, color.a, u_meshAlpha.y), color.a);
#elif defined(PASS_OVERLAY)
    gl_FragColor = meshOverlay();
#elif defined(PASS_SHADOW_MAP)
    // Pushed away by the slope of two texels, so that no surface shades itself.
    float depth = min(gl_FragCoord.z + fwidth(gl_FragCoord.z) * 2.0, 0.99999);
    vec4 bytes = fract(depth * meshByteSteps);
    gl_FragColor = bytes - vec4(bytes.yzw / 255.0, 0.0);
#else
#ifdef PASS_PLANAR_SHADOW
    if (v_meshDepth < -0.001) discard;  // What is below the ground casts nothing.
#endif
    gl_FragColor = u_meshFlatColor;
#endif
}
)";

}  // namespace engine
