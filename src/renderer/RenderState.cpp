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
    : _values{true, false, true, false, GL_BACK, GL_LEQUAL, GL_ONE, GL_ZERO, GL_CCW}, _changedAt(nextChange()) {}

void StateBlock::set(State state, unsigned value, bool force) {
    const uint32_t forced = force ? _forced | 1u << state : _forced;
    if (_values[state] == value && _forced == forced) return;
    _values[state] = value;
    _forced = forced;
    _changedAt = nextChange();
}

void StateBlock::setBlendFunc(const BlendFunc& blendFunc, bool force) {
    set(BLEND_SOURCE, blendFunc.src, force);
    set(BLEND_DESTINATION, blendFunc.dst, force);
}

void StateBlock::setState(const std::string& key, const std::string& value) {
    const bool yes = value == "true";
    if (key == "blend") {
        setBlend(yes, true);
    } else if (key == "blendSrc") {
        setBlendFunc({valueOf(value, blendFactors, GL_ONE), getBlendDestination()}, true);
    } else if (key == "blendDst") {
        setBlendFunc({getBlendSource(), valueOf(value, blendFactors, GL_ONE)}, true);
    } else if (key == "cullFace") {
        setCullFace(yes, true);
    } else if (key == "cullFaceSide") {
        setCullFaceSide(valueOf(value, sides, GL_BACK), true);
    } else if (key == "frontFace") {
        set(FRONT_FACE, valueOf(value, windings, GL_CCW), true);
    } else if (key == "depthTest") {
        setDepthTest(yes, true);
    } else if (key == "depthWrite") {
        setDepthWrite(yes, true);
    } else if (key == "depthFunc") {
        setDepthFunction(valueOf(value, depthFunctions, GL_LESS), true);
    }
}

void StateBlock::copy(const StateBlock& from, uint32_t states) {
    for (int state = 0; state < STATE_COUNT; ++state) {
        if (states & 1u << state) _values[state] = from._values[state];
    }
}

void StateBlock::bindDrawSettings() const {
    static_assert(DEPTH_FUNCTION + 1 == static_cast<int>(DrawSetting::COUNT));
    for (int state = 0; state <= DEPTH_FUNCTION; ++state) {
        GLStateCache::set(static_cast<DrawSetting>(state), _values[state]);
    }
}

void StateBlock::bind() const {
    bindDrawSettings();
    GLStateCache::blendFunc(getBlendSource(), getBlendDestination());
}

void StateBlock::restore() {
    defaultState().bindDrawSettings();
}

StateBlock& StateBlock::defaultState() {
    if (!_defaultState) initialize();
    return *_defaultState;
}

// --- RenderState ---

void RenderState::initialize() {
    if (!StateBlock::_defaultState) StateBlock::_defaultState = RefPtr<StateBlock>::adopt(new StateBlock);
}

void RenderState::finalize() {
    StateBlock::_defaultState = nullptr;
    GLStateCache::forgetDrawSettings();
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
        target->_stateBlock->_forced = _stateBlock->_forced;
    }
    target->_name = _name;
    target->setTexture(_texture);
    target->setParent(_parent);
}

void RenderState::bind() {
    GLStateCache::bindTexture2D(_texture ? _texture->getName() : 0);
    if (!_stateBlock) {
        const auto plain = RefPtr<StateBlock>::adopt(new StateBlock);
        plain->setBlend(false, false);
        plain->setDepthTest(false, false);
        return plain->bind();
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
    uint32_t missing = (1u << StateBlock::FRONT_FACE) - 1;
    for (const RenderState* state = this; state && missing; state = state->_parent) {
        if (!state->_stateBlock) continue;
        const uint32_t found = state->_stateBlock->_forced & missing;
        _stateBlock->copy(*state->_stateBlock, found);
        missing &= ~found;
    }
}

}  // namespace engine
