#include "renderer/RenderState.h"

#include <algorithm>

#include "base/autoreleased.h"
#include "math/BlendFunc.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/glWords.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

using StateBlock = RenderState::StateBlock;

RefPtr<StateBlock> StateBlock::_defaultState;
RefPtr<StateBlock> StateBlock::_currentState;

// Every change of a block or a parent takes the next number, so that a render state sees by one comparison whether
// anything above it is newer than what it took over last.
static uint64_t nextChange() {
    static uint64_t clock = 0;
    return ++clock;
}

// --- Words of material files ---

static constexpr GLWord blendFactors[] = {
    {"ZERO", GL_ZERO},
    {"ONE", GL_ONE},
    {"SRC_COLOR", GL_SRC_COLOR},
    {"ONE_MINUS_SRC_COLOR", GL_ONE_MINUS_SRC_COLOR},
    {"DST_COLOR", GL_DST_COLOR},
    {"ONE_MINUS_DST_COLOR", GL_ONE_MINUS_DST_COLOR},
    {"SRC_ALPHA", GL_SRC_ALPHA},
    {"ONE_MINUS_SRC_ALPHA", GL_ONE_MINUS_SRC_ALPHA},
    {"DST_ALPHA", GL_DST_ALPHA},
    {"ONE_MINUS_DST_ALPHA", GL_ONE_MINUS_DST_ALPHA},
    {"CONSTANT_ALPHA", GL_CONSTANT_ALPHA},
    {"ONE_MINUS_CONSTANT_ALPHA", GL_ONE_MINUS_CONSTANT_ALPHA},
    {"SRC_ALPHA_SATURATE", GL_SRC_ALPHA_SATURATE},
};
static constexpr GLWord sides[] = {{"BACK", GL_BACK}, {"FRONT", GL_FRONT}, {"FRONT_AND_BACK", GL_FRONT_AND_BACK}};
static constexpr GLWord windings[] = {{"CCW", GL_CCW}, {"CW", GL_CW}};
static constexpr GLWord depthFunctions[] = {
    {"NEVER", GL_NEVER},     {"LESS", GL_LESS},         {"EQUAL", GL_EQUAL},   {"LEQUAL", GL_LEQUAL},
    {"GREATER", GL_GREATER}, {"NOTEQUAL", GL_NOTEQUAL}, {"GEQUAL", GL_GEQUAL}, {"ALWAYS", GL_ALWAYS},
};

// --- StateBlock ---

StateBlock* StateBlock::create() {
    return autoreleased(new StateBlock);
}

StateBlock::StateBlock()
    : _blendSource(GL_ONE),
      _blendDestination(GL_ZERO),
      _cullFaceSide(GL_BACK),
      _frontFace(GL_CCW),
      _depthFunction(GL_LEQUAL),
      _changedAt(nextChange()) {}

void StateBlock::set(Bit bit, bool enabled, bool force) {
    const uint32_t newEnabled = enabled ? _enabled | bit : _enabled & ~bit;
    const uint32_t newExplicit = force ? _explicit | bit : _explicit;
    if (newEnabled == _enabled && newExplicit == _explicit) return;
    _enabled = newEnabled;
    _explicit = newExplicit;
    _changedAt = nextChange();
}

void StateBlock::set(Bit bit, unsigned& state, unsigned value, bool force) {
    state = value;
    if (force) _explicit |= bit;
    _changedAt = nextChange();
}

void StateBlock::setBlend(bool enabled, bool force) {
    set(BLEND, enabled, force);
}

void StateBlock::setBlendFunc(const BlendFunc& blendFunc, bool force) {
    set(BLEND_FUNC, _blendSource, blendFunc.src, force);
    set(BLEND_FUNC, _blendDestination, blendFunc.dst, force);
}

void StateBlock::setCullFace(bool enabled, bool force) {
    set(CULL_FACE, enabled, force);
}

void StateBlock::setCullFaceSide(unsigned side, bool force) {
    set(CULL_FACE_SIDE, _cullFaceSide, side, force);
}

void StateBlock::setDepthTest(bool enabled, bool force) {
    set(DEPTH_TEST, enabled, force);
}

void StateBlock::setDepthWrite(bool enabled, bool force) {
    set(DEPTH_WRITE, enabled, force);
}

void StateBlock::setDepthFunction(unsigned function, bool force) {
    set(DEPTH_FUNC, _depthFunction, function, force);
}

void StateBlock::setState(const std::string& key, const std::string& value) {
    const bool yes = value == "true";
    if (key == "blend") {
        setBlend(yes, true);
    } else if (key == "blendSrc") {
        set(BLEND_FUNC, _blendSource, valueOf(value, blendFactors, GL_ONE), true);
    } else if (key == "blendDst") {
        set(BLEND_FUNC, _blendDestination, valueOf(value, blendFactors, GL_ONE), true);
    } else if (key == "cullFace") {
        setCullFace(yes, true);
    } else if (key == "cullFaceSide") {
        setCullFaceSide(valueOf(value, sides, GL_BACK), true);
    } else if (key == "frontFace") {
        set(FRONT_FACE, _frontFace, valueOf(value, windings, GL_CCW), true);
    } else if (key == "depthTest") {
        setDepthTest(yes, true);
    } else if (key == "depthWrite") {
        setDepthWrite(yes, true);
    } else if (key == "depthFunc") {
        setDepthFunction(valueOf(value, depthFunctions, GL_LESS), true);
    }
}

void StateBlock::copy(const StateBlock& from, uint32_t bits) {
    _enabled = (_enabled & ~bits) | (from._enabled & bits);
    if (bits & BLEND_FUNC) {
        _blendSource = from._blendSource;
        _blendDestination = from._blendDestination;
    }
    if (bits & CULL_FACE_SIDE) _cullFaceSide = from._cullFaceSide;
    if (bits & FRONT_FACE) _frontFace = from._frontFace;
    if (bits & DEPTH_FUNC) _depthFunction = from._depthFunction;
}

void StateBlock::bind() const {
    apply(_enabled, {_blendSource, _blendDestination}, _cullFaceSide, _depthFunction);
}

void StateBlock::apply(uint32_t enabled, const BlendFunc& blendFunc, unsigned cullFaceSide, unsigned depthFunction) {
    applyBlend(enabled & BLEND);
    applyCullFace(enabled & CULL_FACE);
    applyDepthTest(enabled & DEPTH_TEST);
    applyDepthWrite(enabled & DEPTH_WRITE);
    GLStateCache::blendFunc(blendFunc.src, blendFunc.dst);
    applyCullFaceSide(cullFaceSide);
    applyDepthFunction(depthFunction);
}

void StateBlock::restore() {
    const StateBlock& wanted = defaultState();
    applyBlend(wanted.isBlend());
    applyCullFace(wanted.isCullFace());
    applyDepthTest(wanted.isDepthTest());
    applyDepthWrite(wanted.isDepthWrite());
    applyCullFaceSide(wanted._cullFaceSide);
    applyDepthFunction(wanted._depthFunction);
}

// --- The mirror of GL ---

StateBlock& StateBlock::defaultState() {
    if (!_defaultState) initialize();
    return *_defaultState;
}

StateBlock& StateBlock::mirror() {
    if (!_currentState) initialize();
    return *_currentState;
}

void StateBlock::forgetCurrentState() {
    mirror()._explicit = 0;
}

void StateBlock::applySwitch(Bit bit, bool enabled) {
    StateBlock& current = mirror();
    if ((current._explicit & bit) && bool(current._enabled & bit) == enabled) return;
    current.set(bit, enabled, true);

    if (bit == DEPTH_WRITE) return glDepthMask(enabled);
    const unsigned capability = bit == BLEND ? GL_BLEND : bit == CULL_FACE ? GL_CULL_FACE : GL_DEPTH_TEST;
    enabled ? glEnable(capability) : glDisable(capability);
}

void StateBlock::applyCullFaceSide(unsigned side) {
    StateBlock& current = mirror();
    if ((current._explicit & CULL_FACE_SIDE) && current._cullFaceSide == side) return;
    current.setCullFaceSide(side, true);
    glCullFace(side);
}

void StateBlock::applyDepthFunction(unsigned function) {
    StateBlock& current = mirror();
    if ((current._explicit & DEPTH_FUNC) && current._depthFunction == function) return;
    current.setDepthFunction(function, true);
    glDepthFunc(function);
}

bool StateBlock::matchesGL() {
    const StateBlock& current = mirror();
    const struct {
        Bit bit;
        const char* name;
        unsigned believed, query;
    } states[] = {
        {BLEND, "blending", current.isBlend(), GL_BLEND},
        {CULL_FACE, "face culling", current.isCullFace(), GL_CULL_FACE},
        {DEPTH_TEST, "depth test", current.isDepthTest(), GL_DEPTH_TEST},
        {DEPTH_WRITE, "depth write", current.isDepthWrite(), GL_DEPTH_WRITEMASK},
        {CULL_FACE_SIDE, "culled side", current._cullFaceSide, GL_CULL_FACE_MODE},
        {DEPTH_FUNC, "depth function", current._depthFunction, GL_DEPTH_FUNC},
    };
    bool same = true;
    for (const auto& state : states) {
        if (current._explicit & state.bit) same &= sameInGL(state.name, state.believed, getGLInteger(state.query));
    }
    return same;
}

// --- RenderState ---

void RenderState::initialize() {
    if (!StateBlock::_defaultState) StateBlock::_defaultState = RefPtr<StateBlock>::adopt(new StateBlock);
    if (!StateBlock::_currentState) StateBlock::_currentState = RefPtr<StateBlock>::adopt(new StateBlock);
}

void RenderState::finalize() {
    StateBlock::_defaultState = nullptr;
    StateBlock::_currentState = nullptr;
}

RenderState::RenderState() : _stateBlock(RefPtr<StateBlock>::adopt(new StateBlock)) {}

RenderState::~RenderState() = default;

void RenderState::setStateBlock(StateBlock* stateBlock) {
    _stateBlock = stateBlock;
    _changedAt = nextChange();
}

void RenderState::setTexture(Texture2D* texture) {
    _texture = texture;
}

void RenderState::setParent(RenderState* parent) {
    _parent = parent;
    _changedAt = nextChange();
}

void RenderState::disown(RenderState& child) const {
    if (child._parent == this) child.setParent(nullptr);
}

void RenderState::cloneInto(RenderState* target) const {
    if (_stateBlock && target->_stateBlock) {
        target->_stateBlock->copy(*_stateBlock, ~0u);
        target->_stateBlock->_explicit = _stateBlock->_explicit;
    }
    target->_name = _name;
    target->setTexture(_texture);
    target->setParent(_parent);
}

void RenderState::bind() {
    GLStateCache::bindTexture2D(_texture ? _texture->getName() : 0);
    if (!_stateBlock) {
        StateBlock::apply(0, BlendFunc::DISABLE, GL_BACK, GL_LEQUAL);
        return;
    }

    uint64_t newest = 0;
    for (const RenderState* state = this; state; state = state->_parent) {
        newest = std::max(newest, state->_changedAt);
        if (state->_stateBlock) newest = std::max(newest, state->_stateBlock->_changedAt);
    }
    if (newest > _resolvedAt) {
        resolve();
        _resolvedAt = newest;
    }
    _stateBlock->bind();
}

void RenderState::resolve() {
    uint32_t missing = StateBlock::INHERITED;
    for (const RenderState* state = this; state && missing; state = state->_parent) {
        if (!state->_stateBlock) continue;
        const uint32_t found = state->_stateBlock->_explicit & missing;
        _stateBlock->copy(*state->_stateBlock, found);
        missing &= ~found;
    }
}

}  // namespace engine
