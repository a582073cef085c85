#pragma once

#include "particle3d/PSTechnique.h"
#include "particle3d/handlers/PSEventHandler.h"
#include "particle3d/particleMath.h"

namespace engine {

/// Watches a technique's particles, and runs its handlers when its condition holds.
class PSObserver {
public:
    virtual ~PSObserver() = default;

    std::string name;
    /// Without one, all particles are observed.
    std::optional<PSParticleType> particleTypeToObserve;
    /// Seconds between the steps in which it looks; without one it looks in all.
    std::optional<float> observeInterval;
    /// The handlers run only once after a start.
    bool observeUntilEvent = false;
    /// Owns it.
    PSTechnique* technique = nullptr;

    bool isEnabled() const { return _enabled; }
    /// The first call also says how every start finds it.
    void setEnabled(bool enabled);
    /// The next `setEnabled` counts as the first.
    void resetEnabled() { _initialEnabled.reset(); }

    /// Null is ignored.
    void addEventHandler(std::unique_ptr<PSEventHandler> handler);
    /// Adds one of the kind that scripts call so; null when there is no such kind.
    PSEventHandler* createEventHandler(const std::string& type);
    /// Null for an empty name.
    PSEventHandler* getEventHandler(const std::string& handlerName) const;
    PSEventHandler* getEventHandler(size_t index) const { return _eventHandlers[index].get(); }
    size_t getNumEventHandlers() const { return _eventHandlers.size(); }
    void destroyEventHandler(const PSEventHandler* handler);
    void destroyAllEventHandlers() { _eventHandlers.clear(); }

    virtual void notifyStart();
    virtual void notifyStop() {}
    void notifyRescaled(const Vec3& scale) { _observerScale = ps::magnitudesOf(scale); }
    virtual void preUpdateObserver(float dt);
    /// For every particle of a step, those that expire in it too.
    virtual void updateObserver(PSParticle3D& particle, float dt, bool firstParticle);
    virtual void postUpdateObserver(float /*dt*/) {}

protected:
    /// The condition. Only kinds that pass no particle to `handleObserve` get none.
    virtual bool observe(const PSParticle3D* particle) = 0;
    /// Runs the handlers if it is time to look and the condition holds.
    void handleObserve(PSParticle3D* particle, float dt);
    void handleEvent(PSParticle3D* particle, float dt);

    Vec3 _observerScale{1, 1, 1};

private:
    /// A copy has copies of them.
    struct Handlers : std::vector<std::unique_ptr<PSEventHandler>> {
        Handlers() = default;
        Handlers(const Handlers& others);
    };

    Handlers _eventHandlers;
    bool _enabled = true;
    std::optional<bool> _initialEnabled;
    bool _observeNow = true;
    bool _handlersExecuted = false;
    float _intervalRemainder = 0;
};

}  // namespace engine
