#include "particle3d/observers/PSObserver.h"

#include "particle3d/script/PSManager.h"

namespace engine {

PSObserver::Handlers::Handlers(const Handlers& others) : vector() {
    for (const auto& handler : others) push_back(PSEventHandlerManager::getInstance().clone(*handler));
}

void PSObserver::setEnabled(bool enabled) {
    _enabled = enabled;
    if (!_initialEnabled) _initialEnabled = enabled;
}

void PSObserver::addEventHandler(std::unique_ptr<PSEventHandler> handler) {
    if (handler) _eventHandlers.push_back(std::move(handler));
}

PSEventHandler* PSObserver::createEventHandler(const std::string& type) {
    auto handler = PSEventHandlerManager::getInstance().create(type);
    return handler ? _eventHandlers.emplace_back(std::move(handler)).get() : nullptr;
}

PSEventHandler* PSObserver::getEventHandler(const std::string& handlerName) const {
    const auto found = std::ranges::find(_eventHandlers, handlerName, &PSEventHandler::name);
    return handlerName.empty() || found == _eventHandlers.end() ? nullptr : found->get();
}

void PSObserver::destroyEventHandler(const PSEventHandler* handler) {
    std::erase_if(_eventHandlers, [&](const auto& own) { return own.get() == handler; });
}

void PSObserver::notifyStart() {
    _handlersExecuted = false;
    _observeNow = true;
    setEnabled(_initialEnabled.value_or(true));
}

void PSObserver::preUpdateObserver(float dt) {
    if (!observeInterval) return;
    _intervalRemainder -= dt;
    _observeNow = _intervalRemainder < 0;
    if (_observeNow) _intervalRemainder += *observeInterval;
}

void PSObserver::updateObserver(PSParticle3D& particle, float dt, bool) {
    if (!particleTypeToObserve || particle.particleType == *particleTypeToObserve) handleObserve(&particle, dt);
}

void PSObserver::handleObserve(PSParticle3D* particle, float dt) {
    if (!_observeNow || (observeUntilEvent && _handlersExecuted)) return;
    if (observe(particle)) handleEvent(particle, dt);
}

void PSObserver::handleEvent(PSParticle3D* particle, float dt) {
    for (const auto& handler : _eventHandlers) handler->handle(*technique, particle, dt);
    _handlersExecuted = true;
}

}  // namespace engine
