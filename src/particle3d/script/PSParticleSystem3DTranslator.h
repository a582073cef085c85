#pragma once

#include "particle3d/script/PSAbstractNode.h"

namespace engine {

class PSParticleSystem3D;
class PSTechnique;

/// Builds a system from the statements of its script: a child for each technique, with all that belongs to it. What it
/// doesn't know, or finds in the wrong place, it passes over.
class PSParticleSystem3DTranslator {
public:
    /// Pictures and models are looked for in the folder, which is empty or ends in "/".
    PSParticleSystem3DTranslator(PSParticleSystem3D& system, std::string folder)
        : _system(system), _folder(std::move(folder)) {}

    /// Any named object at the top of a script counts as a system.
    void translate(const PSAbstractNode& block);

private:
    void translateTechnique(const PSAbstractNode& block);
    /// One of the blocks that a technique holds.
    void translateComponent(const PSAbstractNode& block, PSTechnique& technique);
    void translateEmitter(const PSAbstractNode& block, PSTechnique& technique);
    void translateObserver(const PSAbstractNode& block, PSTechnique& technique);
    void translateRenderer(const PSAbstractNode& block, PSTechnique& technique);
    std::string modelPath(const std::string& meshName, const PSTechnique& technique) const;

    PSParticleSystem3D& _system;
    std::string _folder;
};

}  // namespace engine
