#include "postprocess/screenPrograms.h"

#include <string>
#include <string_view>

#include "base/StringUtils.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/programs/builtInShaders.h"

namespace engine {

static constexpr char fullScreenVertex[] = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
uniform int u_flipY;
varying vec2 v_texCoord;
void main() {
    gl_Position = a_position;
    v_texCoord = vec2(a_texCoord.x, u_flipY == 1 ? 1.0 - a_texCoord.y : a_texCoord.y);
}
)";

static constexpr char blurFragment[] = R"(
varying vec2 v_texCoord;
uniform vec2 u_offsetsWeights[BLUR_COUNT];
uniform vec2 u_texelSize;
uniform int u_drawPass;
void main() {
    vec2 direction = (u_drawPass == 0 ? vec2(0.0, 1.0) : vec2(1.0, 0.0)) * u_texelSize;
    vec3 value = texture2D(CC_Texture0, v_texCoord).rgb * u_offsetsWeights[0].y;
    for (int i = 1; i < BLUR_COUNT; ++i) {
        vec2 offset = direction * u_offsetsWeights[i].x;
        value += (texture2D(CC_Texture0, v_texCoord - offset).rgb +
                  texture2D(CC_Texture0, v_texCoord + offset).rgb) * u_offsetsWeights[i].y;
    }
    gl_FragColor = vec4(value, 1.0);
}
)";

static constexpr char refractionVertex[] = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
varying vec2 v_texCoord;
varying vec4 v_passPos;
void main() {
    v_texCoord = vec2(a_texCoord.x, 1.0 - a_texCoord.y);
    v_passPos = CC_PMatrix * a_position;
    gl_Position = v_passPos;
}
)";

static constexpr char refractionFragment[] = R"(
varying vec2 v_texCoord;
varying vec4 v_passPos;
uniform vec4 u_color;
uniform sampler2D u_bgTex;
uniform float u_offset;
void main() {
    float shift = texture2D(CC_Texture0, v_texCoord).a * 0.01 * u_offset;
    gl_FragColor = texture2D(u_bgTex, v_passPos.xy * 0.5 / v_passPos.w + 0.5 + shift) * u_color;
}
)";

static constexpr char radialBlurFragment[] = R"(
varying vec2 v_texCoord;
uniform vec2 u_center;
uniform float u_sampleDist;
uniform float u_sampleStrength;
void main() {
    vec2 toCenter = u_center - v_texCoord;
    vec4 color = texture2D(CC_Texture0, v_texCoord);
    vec4 sum = color;
    for (int i = -3; i < 3; ++i) {
        sum += texture2D(CC_Texture0, v_texCoord + toCenter * u_sampleDist * float(i) * 0.02);
    }
    gl_FragColor = mix(color, sum / 7.0, clamp(dot(toCenter, toCenter) * u_sampleStrength, 0.0, 1.0));
}
)";

// Where brightness jumps, the edge is followed to both its ends; the nearer an end, the more of the neighbour across
// the edge is mixed in. A speck without a long edge is mixed by its contrast instead.
static constexpr char antiAliasingFragment[] = R"(
varying vec2 v_texCoord;
uniform vec2 u_rtSize;

float lumaAt(vec2 place) {
    return dot(texture2D(CC_Texture0, place).rgb, vec3(0.299, 0.587, 0.114));
}

// How many pixels the edge goes on (x), and how the brightness has changed there (y).
vec2 followEdge(vec2 start, vec2 along, float edgeLuma, float threshold) {
    float reach = 1.0;
    float change = 0.0;
    for (int i = 0; i < 5; ++i) {
        change = lumaAt(start + along * reach) - edgeLuma;
        if (abs(change) >= threshold) break;
        reach += i == 0 ? 1.5 : i == 3 ? 4.0 : 2.0;
    }
    return vec2(reach, change);
}

void main() {
    vec2 here = v_texCoord;
    vec2 x = vec2(1.0 / u_rtSize.x, 0.0);
    vec2 y = vec2(0.0, 1.0 / u_rtSize.y);
    float middle = lumaAt(here);
    float n = lumaAt(here + y), s = lumaAt(here - y), e = lumaAt(here + x), w = lumaAt(here - x);
    float brightest = max(middle, max(max(n, s), max(e, w)));
    float range = brightest - min(middle, min(min(n, s), min(e, w)));
    if (range < max(1.0 / 12.0, brightest / 6.0)) {
        gl_FragColor = texture2D(CC_Texture0, here);
        return;
    }

    float ne = lumaAt(here + y + x), nw = lumaAt(here + y - x), se = lumaAt(here - y + x), sw = lumaAt(here - y - x);
    bool lies = abs(nw + sw - 2.0 * w) + 2.0 * abs(n + s - 2.0 * middle) + abs(ne + se - 2.0 * e) >=
                abs(nw + ne - 2.0 * n) + 2.0 * abs(w + e - 2.0 * middle) + abs(sw + se - 2.0 * s);
    vec2 along = lies ? x : y;
    vec2 across = lies ? y : x;
    float other = lies ? n : e;
    float behind = lies ? s : w;
    if (abs(behind - middle) >= abs(other - middle)) {
        other = behind;
        across = -across;
    }

    float edgeLuma = (middle + other) * 0.5;
    float threshold = abs(other - middle) * 0.25;
    vec2 forth = followEdge(here + across * 0.5, along, edgeLuma, threshold);
    vec2 back = followEdge(here + across * 0.5, -along, edgeLuma, threshold);
    vec2 nearer = back.x < forth.x ? back : forth;
    float edgeShare = (nearer.y < 0.0) != (middle < edgeLuma) ? 0.5 - nearer.x / (forth.x + back.x) : 0.0;

    float around = (2.0 * (n + s + e + w) + ne + nw + se + sw) / 12.0;
    float speck = smoothstep(0.0, 1.0, abs(around - middle) / range);
    gl_FragColor = texture2D(CC_Texture0, here + across * max(edgeShare, speck * speck * 0.75));
}
)";

static GLProgramState* createState(const std::string& key, const char* vertex, const std::string& fragment) {
    GLProgramCache* cache = GLProgramCache::getInstance();
    GLProgram* program = cache->getGLProgram(key);
    if (!program) {
        program = GLProgram::createWithByteArrays(vertex, fragment.c_str());
        if (!program) return nullptr;
        cache->addGLProgram(program, key);
    }
    return GLProgramState::create(program);
}

GLProgramState* createCopyState() {
    return createState(ProgramKey::MODEL_FULL_SCREEN, fullScreenVertex,
                       builtInShader(ProgramKey::POSITION_TEXTURE_U_COLOR).fragment);
}

GLProgramState* createBlurState(size_t count) {
    return createState(StringUtils::format("ScreenBlur%zu", count), fullScreenVertex,
                       StringUtils::format("\n#define BLUR_COUNT %zu \n", count) + blurFragment);
}

GLProgramState* createRefractionState() {
    return createState("ScreenRefraction", refractionVertex, refractionFragment);
}

GLProgramState* createRadialBlurState() {
    return createState("ScreenRadialBlur", fullScreenVertex, radialBlurFragment);
}

GLProgramState* createAntiAliasingState() {
    return createState("ScreenAntiAliasing", fullScreenVertex, antiAliasingFragment);
}

}  // namespace engine
