#pragma once

#include <string>
#include <vector>

#include "base/RefPtr.h"
#include "particle3d/renderers/PSRender.h"

namespace engine {

class Sprite3D;

/// Copies of one model, in no scene, that stand in for particles. There are as many as were ever drawn at once.
class ParticleModels {
public:
    ParticleModels();
    /// A copy has the files, and makes its own models.
    ParticleModels(const ParticleModels& other);
    ~ParticleModels();

    std::string modelFile;
    /// Empty keeps the model's own.
    std::string texFile;

    /// Each is stretched to its particle's size, and turned as that and the transform are.
    void draw(const PSDrawing& drawing, const PSRender& render);
    /// A model that couldn't be loaded isn't looked for again until then.
    void tryAgain() { _failed = false; }
    /// The next draw makes new ones.
    void clear();

private:
    /// The next one is made when it is asked for; null when the file can't be loaded.
    Sprite3D* getModel(size_t index, const PSRender& render);

    std::vector<RefPtr<Sprite3D>> _spriteList;
    bool _failed = false;
};

}  // namespace engine
