#include "effect/drawing/effectShaders.h"

namespace engine {

static constexpr const char* quadAttributes[] = {"ea_postex", "ea_offset",       "ea_color",
                                                 "ea_uvAni",  "ea_alphaCulling", "ea_rotation"};

static constexpr char quadVertex[] = R"(
uniform vec4 u_Param0;  // brightness, columns, rows
uniform mat4 u_matView;
uniform mat4 u_matViewProj;
attribute vec4 ea_postex;
attribute vec3 ea_offset;
attribute vec4 ea_color;
attribute vec2 ea_uvAni;
attribute float ea_alphaCulling;
attribute float ea_rotation;
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_maskCoord;
varying float v_alphaCulling;

#ifdef TRANSFORM_4_3_LOCKMASK
vec2 turned(vec2 point, vec2 center) {
    float c = cos(ea_rotation), s = sin(ea_rotation);
    return mat2(c, -s, s, c) * (point - center) + center;
}
#endif

void main() {
    vec3 position = ea_offset;
#ifdef Z_REVERSED
    position.z = -position.z;
#endif
#ifndef TRANSFORM_4_3
    position += ea_postex.x * vec3(u_matView[0][0], u_matView[1][0], u_matView[2][0]);
    position += ea_postex.y * vec3(u_matView[0][1], u_matView[1][1], u_matView[2][1]);
#endif
    gl_Position = u_matViewProj * vec4(position, 1.0);

    v_color = vec4(1.0);
#ifdef CHANGE_COLOR
    v_color = vec4(pow(ea_color.rgb, vec3(2.2)), ea_color.a);
#ifdef PREMULTIPLIED_BLEND
    v_color.rgb *= v_color.a;
#endif
#endif
    v_color.rgb *= u_Param0.x;

    vec2 cell = vec2(0.0);
    vec2 cells = vec2(1.0);
#if defined(GRID_ANI)
    float frame = ea_uvAni.x + 0.5;
    cells = u_Param0.yz;
    cell = vec2(mod(frame, cells.x) - 0.5, floor(frame / cells.x));
#elif defined(UV_OFFSET)
    cell = ea_uvAni;
#endif
    v_texCoord = (ea_postex.zw + cell) / cells;
    v_maskCoord = ea_postex.zw;
#if defined(MASK_TEX) && defined(LOCK_MASK)
    v_maskCoord = turned(v_maskCoord, vec2(0.5));
#elif defined(MASK_TEX) && defined(LOCK_TEX)
    v_texCoord = turned(v_texCoord, (cell + 0.5) / cells);
#endif

#ifdef ALPHA_CULLING
    v_alphaCulling = ea_alphaCulling;
#endif
}
)";

static constexpr char quadFragment[] = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
varying vec2 v_maskCoord;
varying float v_alphaCulling;

void main() {
#ifdef ALPHA_CULLING
    if (texture2D(CC_Texture2, v_texCoord).a < v_alphaCulling) discard;
#endif
    gl_FragColor = v_color * texture2D(CC_Texture0, v_texCoord);
#ifdef MASK_TEX
    gl_FragColor.a *= texture2D(CC_Texture1, v_maskCoord).a;
#endif
}
)";

const EffectShader quadShader{quadVertex, quadFragment, quadAttributes};

static constexpr const char* ribbonAttributes[] = {"ea_pos", "ea_texCoord", "ea_color"};

static constexpr char ribbonVertex[] = R"(
uniform mat4 u_matViewProj;
attribute vec3 ea_pos;
attribute vec2 ea_texCoord;
attribute vec4 ea_color;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    gl_Position = u_matViewProj * vec4(ea_pos, 1.0);
    v_texCoord = ea_texCoord;
    v_color = ea_color;
#ifdef PREMULTIPLIED_BLEND
    v_color.rgb *= v_color.a;
#endif
}
)";

static constexpr char ribbonFragment[] = R"(
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    gl_FragColor = v_color * texture2D(CC_Texture0, v_texCoord);
}
)";

const EffectShader ribbonShader{ribbonVertex, ribbonFragment, ribbonAttributes};

}  // namespace engine
