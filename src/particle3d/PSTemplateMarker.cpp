#include "particle3d/PSTemplateMarker.h"

#include <set>

#include "particle3d/ParticleSystem3D.h"
#include "particle3d/emitters/PSEmitter.h"

namespace engine {

void PSTemplateMarker::markTechniquesOf(const ParticleSystem3D& system) {
    const std::vector<PSTechnique*> techniques = system.getTechniques();
    std::set<std::string> emittedNames;
    for (const PSTechnique* technique : techniques) {
        for (const auto& emitter : technique->getEmitters()) {
            if (emitter->emitsType == PT_TECHNIQUE) emittedNames.insert(emitter->emitsName);
        }
    }
    // First from those that nobody emits, so that a ring is cut just before the place where it is entered.
    PSTemplateMarker marker;
    for (PSTechnique* technique : techniques) {
        if (!emittedNames.contains(technique->name)) marker.follow(*technique, 0);
    }
    for (PSTechnique* technique : techniques) {
        if (!technique->markedForEmission) marker.follow(*technique, 0);
    }
}

void PSTemplateMarker::follow(PSTechnique& technique, int depth) {
    if (_progress[&technique] != UNSEEN) return;
    _progress[&technique] = ENTERED;
    for (const auto& emitter : technique.getEmitters()) {
        if (emitter->emitsType != PT_TECHNIQUE || emitter->closesRing) continue;
        PSTechnique* emitted = technique.findTechnique(emitter->emitsName);
        if (!emitted) continue;
        emitter->closesRing = _progress[emitted] == ENTERED;
        if (emitter->closesRing) continue;
        emitted->markedForEmission = true;
        if (depth < deepestCarrying) follow(*emitted, depth + 1);
    }
    _progress[&technique] = DONE;
}

}  // namespace engine
