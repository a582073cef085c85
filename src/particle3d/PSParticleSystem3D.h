#pragma once

#include "particle3d/ParticleSystem3D.h"
#include "scene/FinishTarget.h"

namespace engine {

/// The particles that a script describes, with a child for each of its techniques. It has finished when it has emitted,
/// no particle is left, and no emitter will emit again.
class PSParticleSystem3D : public ParticleSystem3D, public FinishTarget {
public:
    static PSParticleSystem3D* create();
    // Null when the script can't be loaded.
    static PSParticleSystem3D* create(const std::string& filePath);
    static PSParticleSystem3D* create(const std::string& filePath, const std::string& materialPath);
    /// With all the materials in the folder "materials" beside the script's.
    bool initWithFilePath(const std::string& filePath);
    bool initWithFilePathAndMaterialPath(const std::string& filePath, const std::string& materialPath);
    /// Where the next load looks for pictures and models; empty for the script's own folder.
    void setTextureFolder(const std::string& folder);
    void setUseOldTexture(bool use) { getTechnique().useOldTexture = use; }

    void update(float dt) override;

protected:
    PSParticleSystem3D() = default;

private:
    bool initSystem(const std::string& fullPath);
    bool hasFinished() const;

    std::string _textureFolder;
};

}  // namespace engine
