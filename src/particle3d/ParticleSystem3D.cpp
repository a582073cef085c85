#include "particle3d/ParticleSystem3D.h"

#include "base/autoreleased.h"
#include "particle3d/PSTemplateMarker.h"
#include "particle3d/emitters/PSLineEmitter.h"
#include "particle3d/renderers/PSDrawing.h"

namespace engine {

ParticleSystem3D* ParticleSystem3D::create() {
    return autoreleased(new ParticleSystem3D);
}

std::vector<PSTechnique*> ParticleSystem3D::getTechniques() const {
    std::vector<PSTechnique*> techniques;
    forEachChildSystem([&](ParticleSystem3D& child) { techniques.push_back(&child._technique); });
    return techniques;
}

// --- Running ---

void ParticleSystem3D::startParticleSystem() {
    PSTemplateMarker::markTechniquesOf(*this);
    forEachSystem([](ParticleSystem3D& system) {
        system._technique.forceStop();
        system._technique.start();
        system._state = State::RUNNING;
        system._pendingDelta.reset();
        system.scheduleUpdate();
    });
}

void ParticleSystem3D::stopParticleSystem() {
    forEachSystem([](ParticleSystem3D& system) {
        system._technique.stop();
        system._state = State::STOP;
    });
}

void ParticleSystem3D::pauseParticleSystem() {
    forEachSystem([](ParticleSystem3D& system) {
        if (system._state != State::RUNNING) return;
        system._technique.pause();
        system._state = State::PAUSE;
    });
}

void ParticleSystem3D::resumeParticleSystem() {
    forEachSystem([](ParticleSystem3D& system) {
        if (system._state != State::PAUSE) return;
        system._technique.resume();
        system._state = State::RUNNING;
    });
}

void ParticleSystem3D::setPlaySpeed(float speed) {
    forEachSystem([&](ParticleSystem3D& system) { system._playSpeed = speed; });
}

void ParticleSystem3D::setEnabled(bool enabled) {
    forEachSystem([&](ParticleSystem3D& system) { system._technique.enabled = enabled; });
}

/// Whoever leaves a scene loses its updates. One without anything to do gives them up again in the first.
void ParticleSystem3D::onEnter() {
    DepthSortedNode::onEnter();
    scheduleUpdate();
}

void ParticleSystem3D::update(float dt) {
    if (!isEnabled() || _technique.markedForEmission || _state == State::PAUSE) return;
    if (_state == State::STOP && getAliveParticleCount() == 0) {
        unscheduleUpdate();
        _technique.forceStop();
    } else {
        _pendingDelta = dt * _playSpeed;
    }
}

// --- Steering ---

static bool answersTo(const PSEmitter& emitter, const std::string& name) {
    return name.empty() || emitter.name == name;
}

void ParticleSystem3D::setEmitterParam(const std::string& emitterName, const std::string& paramName,
                                       const Vec4& value) {
    const Vec3 point(value.x, value.y, value.z);
    forEachSystem([&](ParticleSystem3D& system) {
        for (const auto& emitter : system._technique.getEmitters()) {
            if (!answersTo(*emitter, emitterName)) continue;
            if (paramName == "colour") emitter->particleColour = value;
            if (paramName == "position") emitter->position = point;
            auto* line = dynamic_cast<PSLineEmitter*>(emitter.get());
            if (line && paramName == "end") line->end = point;
        }
    });
}

bool ParticleSystem3D::isRepeat(const std::string& emitterName) const {
    return anySystem([&](const ParticleSystem3D& system) {
        return std::ranges::any_of(system._technique.getEmitters(), [&](const auto& emitter) {
            return answersTo(*emitter, emitterName) && emitter->repeatDelay;
        });
    });
}

// --- Drawing ---

bool ParticleSystem3D::prepareDraw(Renderer&, uint32_t&, bool onCamera) {
    if (!onCamera) return false;
    _technique.followNode();
    if (const auto dt = std::exchange(_pendingDelta, std::nullopt)) _technique.forceUpdate(*dt);
    return true;
}

/// Other nodes' keys have bits 24 and 25 set: particles come after all of those. In a flat scene they are drawn in the
/// order of the visit.
uint32_t ParticleSystem3D::sortKeyFor(uint32_t depth, uint32_t flags) const {
    return flags & FLAGS_DEPTH_KEY_OWN || _multiCameraMask ? depth : 0;
}

void ParticleSystem3D::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const Color3B& color = getDisplayedColor();
    _technique.draw({
        .renderer = *renderer,
        .node = *this,
        .transform = transform,
        .displayColor = Vec4(color.r, color.g, color.b, getDisplayedOpacity()) / 255,
        .renderFlags = _renderFlags,
        .isOverlay = bool(flags & FLAGS_DEPTH_KEY_TO_CHILDREN),
        .checkAABBVisible = _checkAABBVisible,
    });
}

void ParticleSystem3D::setPriorDraw(bool prior) {
    forEachSystem([&](ParticleSystem3D& system) { system.enablePriorDraw(prior); });
}

void ParticleSystem3D::enableCheckAABBVisible(bool check) {
    forEachSystem([&](ParticleSystem3D& system) { system._checkAABBVisible = check; });
}

void ParticleSystem3D::addPostEffectFlag(uint16_t flags) {
    forEachSystem([&](ParticleSystem3D& system) { system._renderFlags |= flags; });
}

void ParticleSystem3D::removePostEffectFlag(uint16_t flags) {
    forEachSystem([&](ParticleSystem3D& system) { system._renderFlags &= ~flags; });
}

void ParticleSystem3D::setGlobalZOrder(float z) {
    if (z == _globalZOrder) return;
    DepthSortedNode::setGlobalZOrder(z);
    forEachChildSystem([&](ParticleSystem3D& child) { child.setGlobalZOrder(z); });
}

void ParticleSystem3D::setCameraMask(unsigned short mask, bool applyChildren) {
    DepthSortedNode::setCameraMask(mask, applyChildren);
    if (!applyChildren) forEachChildSystem([&](ParticleSystem3D& child) { child.setCameraMask(mask, false); });
}

void ParticleSystem3D::updateColor() {
    forEachChildSystem([&](ParticleSystem3D& child) {
        child.setColor(_displayedColor);
        child.setOpacity(_displayedOpacity);
    });
}

}  // namespace engine
