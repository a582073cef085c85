#include "renderer/programs/builtInShaders.h"

#include <algorithm>

#include "renderer/programs/ProgramKey.h"

namespace engine {

// Every text begins with these, and every vertex text with the attributes too. The compiler drops what isn't used.
static constexpr char commonDeclarations[] = R"(
uniform vec4 u_color;
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
)";

static constexpr char attributes[] = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
)";

// Vertices come either in the node's own space (CC_MVPMatrix) or already in the camera's (CC_PMatrix).
static constexpr char fromNode[] = "#define MATRIX CC_MVPMatrix\n";
static constexpr char fromCamera[] = "#define MATRIX CC_PMatrix\n";

// --- Vertex texts ---

static constexpr char colorTextureVertex[] = R"(
void main() {
    gl_Position = MATRIX * a_position;
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
}
)";

static constexpr char colorVertex[] = R"(
void main() {
    gl_Position = CC_MVPMatrix * a_position;
    v_fragmentColor = a_color;
}
)";

static constexpr char colorPointSizeVertex[] = R"(
void main() {
    gl_Position = CC_MVPMatrix * a_position;
    gl_PointSize = a_texCoord.x;
    v_fragmentColor = a_color * u_color;
}
)";

static constexpr char textureVertex[] = R"(
void main() {
    gl_Position = CC_MVPMatrix * a_position;
    v_texCoord = a_texCoord;
}
)";

static constexpr char uniformColorVertex[] = R"(
uniform float u_pointSize;

void main() {
    gl_Position = CC_MVPMatrix * a_position;
    gl_PointSize = u_pointSize;
    v_fragmentColor = u_color;
}
)";

static constexpr char lengthVertex[] = R"(
attribute vec2 a_texcoord;

void main() {
    float alpha = a_color.a * u_color.a;
    v_fragmentColor = vec4(a_color.rgb * u_color.rgb * alpha, alpha);
    v_texCoord = a_texcoord;
    gl_Position = CC_MVPMatrix * a_position;
}
)";

static constexpr char particleVertex[] = R"(
void main() {
    gl_Position = CC_PMatrix * a_position;
    v_fragmentColor = a_color;
    v_texCoord = vec2(a_texCoord.x, 1.0 - a_texCoord.y);
}
)";

static constexpr char skyboxVertex[] = R"(
uniform mat4 u_cameraRot;
varying vec3 v_reflect;

void main() {
    v_reflect = (u_cameraRot * vec4(a_position.xyz, 1.0)).xyz;
    gl_Position = vec4(a_position.xy, 1.0, 1.0);
}
)";

static constexpr char repeatVertex[] = R"(
varying vec2 v_position;

void main() {
    gl_Position = CC_MVPMatrix * a_position;
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
    v_position = a_position.xy;
}
)";

// --- Fragment texts ---

static constexpr char colorFragment[] = R"(
void main() {
    gl_FragColor = v_fragmentColor;
}
)";

static constexpr char colorTextureFragment[] = R"(
void main() {
    gl_FragColor = v_fragmentColor * texture2D(CC_Texture0, v_texCoord);
}
)";

static constexpr char alphaTestFragment[] = R"(
uniform float CC_alpha_value;

void main() {
    vec4 color = texture2D(CC_Texture0, v_texCoord);
    if (color.a <= CC_alpha_value) discard;
    gl_FragColor = color * v_fragmentColor;
}
)";

static constexpr char textureFragment[] = R"(
void main() {
    gl_FragColor = texture2D(CC_Texture0, v_texCoord);
}
)";

static constexpr char textureUniformColorFragment[] = R"(
void main() {
    gl_FragColor = texture2D(CC_Texture0, v_texCoord) * u_color;
}
)";

static constexpr char alphaTextureFragment[] = R"(
void main() {
    gl_FragColor = vec4(v_fragmentColor.rgb, v_fragmentColor.a * texture2D(CC_Texture0, v_texCoord).a);
}
)";

// The texture holds distances: a half on the letter's edge, more inside.
static constexpr char distanceFragment[] = R"(
void main() {
    float distance = texture2D(CC_Texture0, v_texCoord).a;
    float softness = max(0.7 * fwidth(distance), 0.001);
    float alpha = smoothstep(0.5 - softness, 0.5 + softness, distance);
    gl_FragColor = vec4(v_fragmentColor.rgb, v_fragmentColor.a * alpha);
}
)";

static constexpr char glowFragment[] = R"(
void main() {
    float alpha = smoothstep(0.31, 0.43, texture2D(CC_Texture0, v_texCoord).a);
    gl_FragColor = vec4(v_fragmentColor.rgb, v_fragmentColor.a * alpha);
}
)";

static constexpr char lengthFragment[] = R"(
void main() {
    // Not merely transparent: as a stencil, a dot must be round too.
    if (length(v_texCoord) > 1.0) discard;
    gl_FragColor = v_fragmentColor;
}
)";

static constexpr char labelFragment[] = R"(
uniform vec4 u_textColor;

void main() {
    float alpha = texture2D(CC_Texture0, v_texCoord).a;
    gl_FragColor = v_fragmentColor * vec4(u_textColor.rgb, u_textColor.a * alpha);
}
)";

static constexpr char labelOutlineFragment[] = R"(
uniform vec4 u_textColor;
uniform int u_useShadow;

void main() {
    vec4 glyph = texture2D(CC_Texture0, v_texCoord);
    if (u_useShadow == 1) {
        gl_FragColor = u_textColor * glyph.a;
    } else {
        gl_FragColor = vec4(glyph.rgb + v_fragmentColor.rgb * glyph.a, v_fragmentColor.a * glyph.a);
    }
}
)";

static constexpr char labelBatchFragment[] = R"(
void main() {
    vec4 glyph = texture2D(CC_Texture0, v_texCoord);
    gl_FragColor = glyph + v_fragmentColor * glyph.a;
}
)";

static constexpr char particleColorFragment[] = R"(
void main() {
    gl_FragColor = v_fragmentColor * u_color;
}
)";

static constexpr char particleTextureFragment[] = R"(
void main() {
    gl_FragColor = texture2D(CC_Texture0, v_texCoord) * v_fragmentColor * u_color;
}
)";

static constexpr char skyboxFragment[] = R"(
uniform samplerCube u_Env;
varying vec3 v_reflect;

void main() {
    gl_FragColor = textureCube(u_Env, v_reflect) * u_color;
}
)";

// An ETC picture has no alpha: it stands as red in a second picture below. `etcAlpha` finds it there.
static constexpr char etcAlpha[] = R"(
float etcAlpha(sampler2D image, vec2 place) {
    return texture2D(image, place + vec2(0.0, 0.5)).r;
}
)";

static constexpr char etcFragment[] = R"(
void main() {
    gl_FragColor = texture2D(CC_Texture0, v_texCoord) * etcAlpha(CC_Texture0, v_texCoord) * v_fragmentColor;
}
)";

// The effects draw ETC pictures and others. Some take pictures whose colours are to be multiplied by the alpha.
static constexpr char effectFunctions[] = R"(
uniform int u_isETC;

vec4 multipliedTexel(sampler2D image, vec2 place) {
    vec4 color = texture2D(image, place);
    return u_isETC == 1 ? color * etcAlpha(image, place) : color;
}

vec4 texel(sampler2D image, vec2 place) {
    vec4 color = texture2D(image, place);
    return u_isETC == 1 ? vec4(color.rgb, etcAlpha(image, place)) : color;
}

vec4 grey(vec4 color) {
    return vec4(vec3(dot(color.rgb, vec3(0.2126, 0.7152, 0.0722))), color.a);
}

vec4 bloom(vec4 color, float strength) {
    return color.a < 1.0e-3 ? color : vec4(clamp(color.rgb + color.rgb * strength, 0.0, 1.0), color.a);
}
)";

static constexpr char bloomFragment[] = R"(
uniform float u_Bloom;

void main() {
    gl_FragColor = bloom(multipliedTexel(CC_Texture0, v_texCoord), u_Bloom) * v_fragmentColor;
}
)";

static constexpr char greyFragment[] = R"(
void main() {
    gl_FragColor = grey(multipliedTexel(CC_Texture0, v_texCoord)) * v_fragmentColor;
}
)";

static constexpr char hslFragment[] = R"(
uniform vec3 vHSL;

vec3 shiftHueAndSaturation(vec3 rgb) {
    const float e = 1.0e-5;
    const vec4 K = vec4(0.0, -1.0 / 3.0, 2.0 / 3.0, -1.0);
    vec4 p = mix(vec4(rgb.bg, K.wz), vec4(rgb.gb, K.xy), step(rgb.b, rgb.g));
    vec4 q = mix(vec4(p.xyw, rgb.r), vec4(rgb.r, p.yzx), step(p.x, rgb.r));
    float d = q.x - min(q.w, q.y);
    if (abs(d) <= e) return rgb;

    float lightness = q.x - d * 0.5;
    float chroma = 1.0 - abs(2.0 * lightness - 1.0);
    float saturation = d / (chroma + e);
    float hue = fract(abs(q.z + (q.w - q.y) / (6.0 * d + e)) + vHSL.x);

    vec3 pure = clamp(vec3(abs(6.0 * hue - 3.0) - 1.0, 2.0 - abs(6.0 * hue - 2.0), 2.0 - abs(6.0 * hue - 4.0)), 0.0, 1.0);
    rgb = (pure - 0.5) * chroma * saturation + lightness;

    float s = vHSL.y;
    if (s == 0.0) return rgb;
    if (s > 0.0) s = 1.0 / mix(saturation, 1.0 - s, step(s + saturation, 1.0)) - 1.0;
    return clamp(rgb + (rgb - lightness) * s, 0.0, 1.0);
}

void main() {
    vec4 color = multipliedTexel(CC_Texture0, v_texCoord);
    if (color.a == 0.0) {
        gl_FragColor = color * v_fragmentColor;
        return;
    }
    if (vHSL.x != 0.0 || vHSL.y != 0.0) color.rgb = shiftHueAndSaturation(color.rgb);
    float brightness = vHSL.z;
    if (brightness > 0.0) {
        color.rgb = clamp(color.rgb + (1.0 - color.rgb) * brightness * color.a, 0.0, 1.0);
    } else {
        color.rgb += color.rgb * brightness;
    }
    gl_FragColor = clamp(color * v_fragmentColor, 0.0, 1.0);
}
)";

static constexpr char blurFragment[] = R"(
uniform vec2 resolution;
uniform float blurRadius;
uniform float sampleNum;

vec3 blurred() {
    float r = blurRadius;
    float stride = r / sampleNum;
    int count = int(2.0 * sampleNum);
    vec3 sum = vec3(0.0);
    float weights = 0.0;
    for (int x = 0; x < count; ++x) {
        for (int y = 0; y < count; ++y) {
            vec2 offset = vec2(float(x), float(y)) * stride - r;
            float weight = (r - abs(offset.x)) * (r - abs(offset.y));
            sum += texture2D(CC_Texture0, v_texCoord + offset / resolution).rgb * weight;
            weights += weight;
        }
    }
    return sum / weights;
}

void main() {
    vec4 color = texel(CC_Texture0, v_texCoord);
    if (color.a != 0.0 && blurRadius > 0.0 && sampleNum > 1.0) color.rgb = blurred();
    gl_FragColor = color * v_fragmentColor;
}
)";

static constexpr char repeatFragment[] = R"(
uniform vec4 u_texCoords;
uniform vec2 u_contentSize;
uniform int u_repeatType;
uniform int u_isTexRotated;
uniform int u_isGrey;
uniform float u_Bloom;
varying vec2 v_position;

void main() {
    vec2 place = v_texCoord;
    vec2 f = fract(v_position / u_contentSize);
    if (u_repeatType == 0 || u_repeatType == 2) {
        if (u_isTexRotated == 1) {
            place.y = f.x * u_texCoords.z + u_texCoords.y;
        } else {
            place.x = f.x * u_texCoords.z + u_texCoords.x;
        }
    }
    if (u_repeatType == 1 || u_repeatType == 2) {
        if (u_isTexRotated == 1) {
            place.x = f.y * u_texCoords.w + u_texCoords.x;
        } else {
            place.y = (1.0 - f.y) * u_texCoords.w + u_texCoords.y;
        }
    }
    vec4 color = texel(CC_Texture0, place);
    if (u_isGrey == 1) color = grey(color);
    gl_FragColor = bloom(color, u_Bloom) * v_fragmentColor;
}
)";

static constexpr char templateColorFragment[] = R"(
uniform mat4 u_T_ColorR;
uniform mat4 u_T_ColorG;
uniform mat4 u_T_ColorB;
uniform int u_MODE;
uniform int u_USE_T_Color;
uniform float u_Bloom;
uniform vec4 u_sePos;

void main() {
    vec2 templatePlace = mix(u_sePos.xy, u_sePos.zw, v_texCoord);
    vec4 color = texel(CC_Texture0, v_texCoord);
    vec4 parts = u_USE_T_Color == 0 ? vec4(1.0, 0.0, 0.0, 1.0) : texel(CC_Texture1, templatePlace);
    vec4 R = u_T_ColorR * parts;
    vec4 G = u_T_ColorG * parts;
    vec4 B = u_T_ColorB * parts;
    vec3 rgb = vec3(R.r, G.r, B.r) * color.r + vec3(R.g, G.g, B.g) * color.g + vec3(R.b, G.b, B.b) * color.b;
    color = vec4(rgb, 0.0) + vec4(R.a, G.a, B.a, 1.0) * color;
    if (u_MODE == 1) color = grey(color);
    if (u_MODE == 2) color = bloom(color, u_Bloom);
    gl_FragColor = color * v_fragmentColor;
}
)";

std::vector<BuiltInShader> builtInShaders() {
    using namespace ProgramKey;
    const std::string nodeVertex = std::string(fromNode) + colorTextureVertex;
    const std::string cameraVertex = std::string(fromCamera) + colorTextureVertex;
    const std::string etc = etcAlpha;
    const std::string effect = etc + effectFunctions;
    std::vector<BuiltInShader> shaders = {
        {POSITION_TEXTURE_COLOR, nodeVertex, colorTextureFragment},
        {POSITION_TEXTURE_COLOR_NO_MVP, cameraVertex, colorTextureFragment},
        {POSITION_TEXTURE_COLOR_ALPHA_TEST, nodeVertex, alphaTestFragment},
        {POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV, cameraVertex, alphaTestFragment},
        {POSITION_COLOR, colorVertex, colorFragment},
        {POSITION_COLOR_TEX_AS_POINT_SIZE, colorPointSizeVertex, colorFragment},
        {POSITION_COLOR_NO_MVP, cameraVertex, colorFragment},
        {POSITION_TEXTURE, textureVertex, textureFragment},
        {POSITION_TEXTURE_U_COLOR, textureVertex, textureUniformColorFragment},
        {POSITION_TEXTURE_A8_COLOR, nodeVertex, alphaTextureFragment},
        {POSITION_TEXTURE_A8_COLOR_NO_MVP, cameraVertex, alphaTextureFragment},
        {POSITION_U_COLOR, uniformColorVertex, colorFragment},
        {POSITION_LENGTH_TEXTURE_COLOR, lengthVertex, lengthFragment},
        {LABEL, nodeVertex, labelFragment},
        {LABEL_OUTLINE, nodeVertex, labelOutlineFragment},
        {LABEL_BATCH, nodeVertex, labelBatchFragment},
        {LABEL_DF_NORMAL, cameraVertex, distanceFragment},
        {LABEL_DF_GLOW, cameraVertex, glowFragment},
        {PARTICLE_COLOR, particleVertex, particleColorFragment},
        {PARTICLE_TEXTURE, particleVertex, particleTextureFragment},
        {SKYBOX, skyboxVertex, skyboxFragment},
        {ETC_POSITION_TEXTURE_COLOR, nodeVertex, etc + etcFragment},
        {ETC_POSITION_TEXTURE_COLOR_NO_MVP, cameraVertex, etc + etcFragment},
        {BLOOM, cameraVertex, effect + bloomFragment},
        {GREY, cameraVertex, effect + greyFragment},
        {TEMPLATE_COLOR, cameraVertex, effect + templateColorFragment},
        {HSL, cameraVertex, effect + hslFragment},
        {BLUR, cameraVertex, effect + blurFragment},
        {REPEAT, repeatVertex, effect + repeatFragment},
    };
    for (BuiltInShader& shader : shaders) {
        shader.vertex = commonDeclarations + (attributes + shader.vertex);
        shader.fragment = commonDeclarations + shader.fragment;
    }
    return shaders;
}

BuiltInShader builtInShader(std::string_view key) {
    const std::vector<BuiltInShader> shaders = builtInShaders();
    return *std::ranges::find(shaders, key, &BuiltInShader::key);
}

}  // namespace engine
