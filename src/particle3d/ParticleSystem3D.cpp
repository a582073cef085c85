#include "particle3d/ParticleSystem3D.h"

#include "base/autoreleased.h"
#include "particle3d/affectors/Particle3DAffector.h"
#include "particle3d/emitters/Particle3DEmitter.h"
#include "particle3d/renderers/Particle3DRender.h"
#include "scene/Camera.h"
#include "scene/Director.h"

namespace engine {

ParticleSystem3D::ParticleSystem3D() = default;
ParticleSystem3D::~ParticleSystem3D() = default;

ParticleSystem3D* ParticleSystem3D::create() {
    return autoreleased(new ParticleSystem3D);
}

// --- Running ---

void ParticleSystem3D::startParticleSystem() {
    if (_state == State::RUNNING) return;
    if (_render) _render->notifyStart();
    scheduleUpdate();
    _state = State::RUNNING;
}

void ParticleSystem3D::stopParticleSystem() {
    if (_state == State::STOP) return;
    if (_render) _render->notifyStop();
    unscheduleUpdate();
    _state = State::STOP;
}

void ParticleSystem3D::pauseParticleSystem() {
    if (_state == State::RUNNING) _state = State::PAUSE;
}

void ParticleSystem3D::resumeParticleSystem() {
    if (_state == State::PAUSE) _state = State::RUNNING;
}

void ParticleSystem3D::update(float dt) {
    if (_state != State::RUNNING) return;
    for (Particle3D& particle : _particlePool.getActiveDataList()) {
        if (_emitter) _emitter->updateEmitter(particle, dt);
        for (const auto& affector : _affectors) affector->updateAffector(particle, dt);
    }
}

// --- Parts ---

void ParticleSystem3D::setEmitter(std::unique_ptr<Particle3DEmitter> emitter) {
    _emitter = std::move(emitter);
    if (_emitter) _emitter->particleSystem = this;
}

void ParticleSystem3D::setRender(std::unique_ptr<Particle3DRender> render) {
    _render = std::move(render);
    if (_render) _render->particleSystem = this;
}

void ParticleSystem3D::addAffector(std::unique_ptr<Particle3DAffector> affector) {
    if (affector) _affectors.emplace_back(std::move(affector))->particleSystem = this;
}

void ParticleSystem3D::removeAffector(size_t index) {
    _affectors.erase(_affectors.begin() + index);
}

void ParticleSystem3D::removeAllAffector() {
    _affectors.clear();
}

// --- Settings ---

void ParticleSystem3D::setBlendFunc(const BlendFunc& blendFunc) {
    _blendFunc = blendFunc;
    forEachChild<ParticleSystem3D>([&](auto& child) { child.setBlendFunc(blendFunc); });
}

void ParticleSystem3D::setEnabled(bool enabled) {
    _enabled = enabled;
    forEachChild<ParticleSystem3D>([&](auto& child) { child.setEnabled(enabled); });
}

void ParticleSystem3D::setPriorDraw(bool prior) {
    enablePriorDraw(prior);
    forEachChild<ParticleSystem3D>([&](auto& child) { child.setPriorDraw(prior); });
}

void ParticleSystem3D::setGlobalZOrder(float z) {
    if (z == _globalZOrder) return;
    Node::setGlobalZOrder(z);
    if (_render) _render->setGlobalZOrder(z);
    forEachChild<ParticleSystem3D>([&](auto& child) { child.setGlobalZOrder(z); });
}

void ParticleSystem3D::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    if (!applyChildren) forEachChild<ParticleSystem3D>([&](auto& child) { child.setCameraMask(mask, false); });
}

void ParticleSystem3D::setCameraDepthKey(uint32_t key, bool recursive) {
    Node::setCameraDepthKey(key, recursive);
    if (_render) _render->setCameraDepthKey(key);
}

// --- Drawing ---

bool ParticleSystem3D::prepareDraw(Renderer&, uint32_t&, bool onCamera) {
    if (!onCamera) return false;
    setCameraDepthKey(_cameraDepthKey, false);
    if (const auto dt = std::exchange(_pendingDelta, std::nullopt)) forceUpdate(*dt);
    return true;
}

/// Other nodes' keys have bits 24 and 25 set: particles come after all of those. In a flat scene they are drawn in the
/// order of the visit.
uint32_t ParticleSystem3D::sortKeyFor(uint32_t depth, uint32_t flags) const {
    return flags & FLAGS_DEPTH_KEY_OWN || _multiCameraMask ? depth : 0;
}

void ParticleSystem3D::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!_render || !_render->isVisible() || getAliveParticleCount() == 0) return;
    if (flags & FLAGS_DEPTH_KEY_TO_CHILDREN) _render->setOverlay(true);
    _render->render(*renderer, transform);
}

}  // namespace engine
