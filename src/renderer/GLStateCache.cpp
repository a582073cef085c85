#include "renderer/GLStateCache.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/Configuration.h"
#include "base/mainThread.h"
#include "renderer/SceneView.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

namespace engine::GLStateCache {

namespace {

// Never a GL name or enum: the next request of the kind reaches GL.
constexpr unsigned UNKNOWN = ~0u;
constexpr int ATTRIBUTE_COUNT = 16;

/// What a script's thread asks for on its way through a setter never reaches GL, and so isn't remembered.
struct Cache {
    unsigned program = UNKNOWN;
    unsigned textures[16];
    unsigned blendSource = UNKNOWN;
    unsigned blendDestination = UNKNOWN;
    unsigned activeUnit = UNKNOWN;
    uint32_t attributeMask = 0;
    unsigned vertexArray = 0;

    Cache() { std::fill(std::begin(textures), std::end(textures), UNKNOWN); }
} cache;

struct KnownSetting {
    const char* name;
    unsigned query;  // Also what glEnable takes.
    unsigned value;
    bool isKnown = false;
};
// In the order of DrawSetting.
KnownSetting drawSettings[] = {
    {"blending", GL_BLEND, true},
    {"face culling", GL_CULL_FACE, false},
    {"depth test", GL_DEPTH_TEST, true},
    {"depth write", GL_DEPTH_WRITEMASK, false},
    {"culled side", GL_CULL_FACE_MODE, GL_BACK},
    {"depth function", GL_DEPTH_FUNC, GL_LEQUAL},
};

bool targetPremultiplied = false;

void applyBlendFunc() {
    const unsigned source = cache.blendSource, destination = cache.blendDestination;
    if (source == UNKNOWN) return;
    if (targetPremultiplied && source == GL_SRC_ALPHA && destination == GL_ONE_MINUS_SRC_ALPHA) {
        glBlendFuncSeparate(source, destination, GL_ONE, destination);
    } else {
        glBlendFunc(source, destination);
    }
}

}  // namespace

void invalidateStateCache() {
    sceneView.resetMatrices();
    const unsigned activeUnit = cache.activeUnit;
    cache = Cache();
    // The requests that stay remembered are made true again.
    if (activeUnit != UNKNOWN) activeTexture(activeUnit);
    glBindVertexArray(0);
    for (int i = 0; i < ATTRIBUTE_COUNT; ++i) glDisableVertexAttribArray(i);
    forgetDrawSettings();
}

void useProgram(unsigned program) {
    if (program == cache.program || !isMainThread()) return;
    cache.program = program;
    glUseProgram(program);
}

void deleteProgram(unsigned program) {
    // Left in use, it would vanish under whoever sets it aside for a moment, as the text fields' overlay does.
    if (program == cache.program || cache.program == UNKNOWN) useProgram(0);
    glDeleteProgram(program);
}

void set(DrawSetting setting, unsigned value) {
    KnownSetting& known = drawSettings[static_cast<size_t>(setting)];
    if (known.isKnown && known.value == value) return;
    known.value = value;
    known.isKnown = true;
    switch (setting) {
        case DrawSetting::DEPTH_WRITE:
            return glDepthMask(value != 0);
        case DrawSetting::CULL_FACE_SIDE:
            return glCullFace(value);
        case DrawSetting::DEPTH_FUNCTION:
            return glDepthFunc(value);
        default:
            return value ? glEnable(known.query) : glDisable(known.query);
    }
}

unsigned get(DrawSetting setting) {
    return drawSettings[static_cast<size_t>(setting)].value;
}

void forgetDrawSettings() {
    for (KnownSetting& known : drawSettings) known.isKnown = false;
}

void blendFunc(unsigned source, unsigned destination) {
    if (source == cache.blendSource && destination == cache.blendDestination) return;
    cache.blendSource = source;
    cache.blendDestination = destination;
    applyBlendFunc();
}

void reapplyBlendFunc() {
    glBlendEquation(GL_FUNC_ADD);
    applyBlendFunc();
}

bool setTargetPremultiplied(bool premultiplied) {
    const bool before = std::exchange(targetPremultiplied, premultiplied);
    applyBlendFunc();
    return before;
}

void bindTexture2D(unsigned texture) {
    activeTexture(GL_TEXTURE0);
    bindTextureN(0, texture, GL_TEXTURE_2D);
}

void bindTexture2DN(unsigned unit, unsigned texture) {
    bindTextureN(unit, texture, GL_TEXTURE_2D);
}

void bindTextureN(unsigned unit, unsigned texture, unsigned target) {
    if (unit < std::size(cache.textures)) {
        if (texture == cache.textures[unit] || !isMainThread()) return;
        cache.textures[unit] = texture;
    }
    activeTexture(GL_TEXTURE0 + unit);
    glBindTexture(target, texture);
}

void activeTexture(unsigned unitEnum) {
    if (unitEnum == cache.activeUnit || !isMainThread()) return;
    cache.activeUnit = unitEnum;
    glActiveTexture(unitEnum);
}

void deleteTexture(unsigned texture) {
    forgetTexture(texture);
    glDeleteTextures(1, &texture);
}

void deleteTextureN(unsigned, unsigned texture) {
    deleteTexture(texture);
}

void forgetTexture(unsigned texture) {
    std::replace(std::begin(cache.textures), std::end(cache.textures), texture, UNKNOWN);
}

void bindVAO(unsigned vertexArray) {
    if (vertexArray == cache.vertexArray) return;
    if (vertexArray != 0 && !Configuration::getInstance()->supportsShareableVAO()) return;
    cache.vertexArray = vertexArray;
    glBindVertexArray(vertexArray);
}

void deleteVAO(unsigned vertexArray) {
    if (vertexArray == cache.vertexArray) bindVAO(0);
    glDeleteVertexArrays(1, &vertexArray);
}

void enableVertexAttribs(uint32_t mask) {
    bindVAO(0);
    const uint32_t changed = mask ^ cache.attributeMask;
    if (changed == 0) return;
    for (int i = 0; i < ATTRIBUTE_COUNT; ++i) {
        if (!(changed & 1u << i)) continue;
        if (mask & 1u << i) {
            glEnableVertexAttribArray(i);
        } else {
            glDisableVertexAttribArray(i);
        }
    }
    cache.attributeMask = mask;
}

static bool texturesMatchGL() {
    const unsigned activeUnit = getGLInteger(GL_ACTIVE_TEXTURE);
    bool same = cache.activeUnit == UNKNOWN || sameInGL("active texture unit", cache.activeUnit, activeUnit);
    for (unsigned unit = 0; unit < std::size(cache.textures); ++unit) {
        const unsigned texture = cache.textures[unit];
        if (texture == UNKNOWN) continue;
        glActiveTexture(GL_TEXTURE0 + unit);
        if (texture != 0 && texture == getGLInteger(GL_TEXTURE_BINDING_CUBE_MAP)) continue;
        same &= sameInGL("bound texture", texture, getGLInteger(GL_TEXTURE_BINDING_2D));
    }
    glActiveTexture(activeUnit);
    return same;
}

static bool vertexArraysMatchGL() {
    const unsigned vertexArray = getGLInteger(GL_VERTEX_ARRAY_BINDING);
    // The mask is that of the attributes outside any vertex array.
    glBindVertexArray(0);
    uint32_t mask = 0;
    for (int i = 0; i < ATTRIBUTE_COUNT; ++i) {
        int enabled = 0;
        glGetVertexAttribiv(i, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
        mask |= uint32_t(enabled) << i;
    }
    glBindVertexArray(vertexArray);
    return sameInGL("bound vertex array", cache.vertexArray, vertexArray) &
           sameInGL("mask of enabled attributes", cache.attributeMask, mask);
}

bool matchesGL() {
    bool same = texturesMatchGL() & vertexArraysMatchGL();
    if (cache.program != UNKNOWN) same &= sameInGL("program", cache.program, getGLInteger(GL_CURRENT_PROGRAM));
    for (const KnownSetting& known : drawSettings) {
        if (known.isKnown) same &= sameInGL(known.name, known.value, getGLInteger(known.query));
    }
    if (cache.blendSource != UNKNOWN) {
        same &= sameInGL("blend source", cache.blendSource, getGLInteger(GL_BLEND_SRC_RGB));
        same &= sameInGL("blend destination", cache.blendDestination, getGLInteger(GL_BLEND_DST_RGB));
    }
    return same;
}

}  // namespace engine::GLStateCache
