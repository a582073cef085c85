#include "renderer/StencilStateManager.h"

#include "base/log.h"
#include "base/once.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/ProgramKey.h"

namespace engine {

static constexpr uint32_t allLayers = 0xFF;
static int innermostLayer = -1;  // the index of the last nested clipping's bit
static uint32_t heldLayers = 0;

static uint32_t layerBit(int index) {
    return index < 8 ? 1u << index : 0;
}

/// Back to the layer of the clipping around the last one.
static void leaveLayer() {
    while (innermostLayer > 0 && (heldLayers & layerBit(innermostLayer - 1))) --innermostLayer;
    --innermostLayer;
}

static void checkStencilBuffer() {
    if (const unsigned error = glGetError()) {
        logError("glError:0x%04X, StencilStateManager before get GL_STENCIL_BITS", error);
    }
    const unsigned bits = getGLInteger(GL_STENCIL_BITS);
    if (const unsigned error = glGetError()) {
        logError("glError:0x%04X, StencilStateManager after get GL_STENCIL_BITS", error);
    } else if (bits < 1) {
        logError("Stencil buffer is not enabled.");
    }
}

StencilStateManager::StencilStateManager()
    : _saved{.enabled = false,
             .writeMask = ~0u,
             .function = GL_ALWAYS,
             .reference = 0,
             .valueMask = ~0u,
             .fail = GL_KEEP,
             .depthFail = GL_KEEP,
             .depthPass = GL_KEEP} {
    once([] { checkStencilBuffer(); });
}

StencilStateManager::~StencilStateManager() {
    heldLayers &= ~_layer;
}

int StencilStateManager::nextFreeLayer() {
    do {
        ++innermostLayer;
    } while (heldLayers & layerBit(innermostLayer));
    _layer = layerBit(innermostLayer);
    return innermostLayer;
}

void StencilStateManager::fillLayer(bool set) {
    glStencilMask(_layer);
    glClearStencil(set ? allLayers : 0);
    glClear(GL_STENCIL_BUFFER_BIT);
    // To clear one bit, the card draws a quad over the screen.
    Renderer::getCurrent()->countDraw(4);
}

/// Remembers GL's stencil state and switches the test on, with writing to this layer alone.
void StencilStateManager::beginTest() {
    _saved = {.enabled = glIsEnabled(GL_STENCIL_TEST) == GL_TRUE,
              .writeMask = getGLInteger(GL_STENCIL_WRITEMASK),
              .function = getGLInteger(GL_STENCIL_FUNC),
              .reference = getGLInteger(GL_STENCIL_REF),
              .valueMask = getGLInteger(GL_STENCIL_VALUE_MASK),
              .fail = getGLInteger(GL_STENCIL_FAIL),
              .depthFail = getGLInteger(GL_STENCIL_PASS_DEPTH_FAIL),
              .depthPass = getGLInteger(GL_STENCIL_PASS_DEPTH_PASS)};
    glEnable(GL_STENCIL_TEST);
    glStencilMask(_layer);
}

void StencilStateManager::onEndStencilTest() {
    glStencilFunc(_saved.function, static_cast<int>(_saved.reference), _saved.valueMask);
    glStencilOp(_saved.fail, _saved.depthFail, _saved.depthPass);
    glStencilMask(_saved.writeMask);
    if (!_saved.enabled) glDisable(GL_STENCIL_TEST);
    checkGLError();
}

// --- Nested clippings ---

void StencilStateManager::onBeforeVisit() {
    nextFreeLayer();
    // A held bit says nothing about the clippings around this one.
    _testedLayers = _layer | ((_layer - 1) & allLayers & ~heldLayers);
    beginTest();
    fillLayer(_inverted);

    // The shape itself stays unseen: it fails the test, and that marks its pixels.
    _depthWrite = GLStateCache::get(DrawSetting::DEPTH_WRITE);
    GLStateCache::set(DrawSetting::DEPTH_WRITE, false);
    glStencilFunc(GL_NEVER, static_cast<int>(_layer), _layer);
    glStencilOp(_inverted ? GL_ZERO : GL_REPLACE, GL_KEEP, GL_KEEP);
    // A shape that was once given the program keeps it, and must not be cut by the threshold of another clipping.
    _testsAlpha = _testsAlpha || _alphaThreshold < 1;
    if (_testsAlpha) {
        GLProgram* program =
            GLProgramCache::getInstance()->getGLProgram(ProgramKey::POSITION_TEXTURE_COLOR_ALPHA_TEST_NO_MV);
        program->setUniformLocationWith1f(program->getUniformLocation("CC_alpha_value"),
                                          _alphaThreshold < 1 ? _alphaThreshold : -1);
    }
    checkGLError();
}

void StencilStateManager::onAfterDrawStencil() {
    GLStateCache::set(DrawSetting::DEPTH_WRITE, _depthWrite);
    glStencilFunc(GL_EQUAL, static_cast<int>(_testedLayers), _testedLayers);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    checkGLError();
}

void StencilStateManager::onAfterVisit() {
    onEndStencilTest();
    _layer = 0;
    leaveLayer();
}

// --- A held bit ---

void StencilStateManager::acquireStencilLayer() {
    nextFreeLayer();
    heldLayers |= _layer;
    leaveLayer();
}

void StencilStateManager::releaseStencilLayer() {
    onEndStencilTest();
    heldLayers &= ~_layer;
    _layer = 0;
}

void StencilStateManager::clearStencilValue() {
    beginTest();
    fillLayer(true);
}

/// Clears the bit wherever the comparison with it succeeds and something is drawn.
void StencilStateManager::clearWhereDrawn(unsigned comparison) {
    glStencilFunc(comparison, static_cast<int>(_layer), _layer);
    glStencilOp(GL_KEEP, GL_ZERO, GL_ZERO);
    checkGLError();
}

void StencilStateManager::clearStencilValueAndDrawStencilKeepContent() {
    clearStencilValue();
    clearWhereDrawn(GL_ALWAYS);
}

void StencilStateManager::beginDrawStencilKeepContent() {
    beginTest();
    clearWhereDrawn(GL_ALWAYS);
}

void StencilStateManager::onBeginOccupiedStencilTest() {
    beginTest();
    clearWhereDrawn(GL_EQUAL);
}

void StencilStateManager::onBeginDrawStencilNotRepeat() {
    clearWhereDrawn(GL_EQUAL);
}

}  // namespace engine
