#include "particle3d/PSTemplateMarker.h"

#include <set>

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

void PSTemplateMarker::markTechniquesOf(PSParticleSystem3D& system) {
    std::set<std::string> emittedNames;
    system.forEachSubsystem([&](const auto& technique) {
        for (const auto& emitter : technique._emitters) {
            if (emitter->emitsType == PT_TECHNIQUE) emittedNames.insert(emitter->emitsName);
        }
    });
    // First from those that nobody emits, so that a ring is cut just before the place where it is entered.
    PSTemplateMarker marker;
    system.forEachSubsystem([&](auto& technique) {
        if (!emittedNames.contains(technique.getName())) marker.follow(technique, 0);
    });
    system.forEachSubsystem([&](auto& technique) {
        if (!technique._markedForEmission) marker.follow(technique, 0);
    });
}

void PSTemplateMarker::follow(PSParticleSystem3D& technique, int depth) {
    if (_progress[&technique] != UNSEEN) return;
    _progress[&technique] = ENTERED;
    for (const auto& emitter : technique._emitters) {
        if (emitter->emitsType != PT_TECHNIQUE || emitter->closesRing) continue;
        PSParticleSystem3D* emitted = technique.findTechnique(emitter->emitsName);
        if (!emitted) continue;
        emitter->closesRing = _progress[emitted] == ENTERED;
        if (emitter->closesRing) continue;
        emitted->_markedForEmission = true;
        if (depth < deepestCarrying) follow(*emitted, depth + 1);
    }
    _progress[&technique] = DONE;
}

}  // namespace engine
