#pragma once

#include "particle3d/affectors/PSAffector.h"
#include "particle3d/emitters/PSEmitter.h"
#include "particle3d/observers/PSObserver.h"

namespace engine {

/// Switches a technique, or a part of one, on or off.
class PSDoEnableComponentEventHandler : public PSEventHandler {
public:
    enum ComponentType { TECHNIQUE, EMITTER, AFFECTOR, OBSERVER };
    friend PSWords wordsOf(ComponentType) {
        return {"technique_component", "emitter_component", "affector_component", "observer_component"};
    }

    ComponentType componentType = EMITTER;
    std::string componentName;
    bool enabled = true;

    void handle(PSTechnique& technique, PSParticle3D*, float) override {
        switch (componentType) {
            case TECHNIQUE:
                return enable(technique.findTechnique(componentName));
            case EMITTER:
                return enable(technique.findPart(&PSTechnique::getEmitter, componentName));
            case AFFECTOR:
                return enable(technique.findPart(&PSTechnique::getAffector, componentName));
            case OBSERVER:
                return enable(technique.findPart(&PSTechnique::getObserver, componentName));
        }
    }

private:
    void enable(auto* component) const {
        if (component) component->setEnabled(enabled);
    }
};

}  // namespace engine
