#pragma once

#include <map>

namespace engine {

class PSTechnique;
class ParticleSystem3D;

/// Finds the techniques of a system that others emit, before any of them runs. Where techniques emit each other in a
/// ring, the emitter that closes it is made to emit nothing.
class PSTemplateMarker {
public:
    /// How long a row of techniques that carry each other may be.
    static constexpr int deepestCarrying = 16;

    static void markTechniquesOf(const ParticleSystem3D& system);

private:
    enum Progress { UNSEEN, ENTERED, DONE };

    void follow(PSTechnique& technique, int depth);

    std::map<const PSTechnique*, Progress> _progress;
};

}  // namespace engine
