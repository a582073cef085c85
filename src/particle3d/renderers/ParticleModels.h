#pragma once

#include <string>
#include <vector>

#include "base/RefPtr.h"
#include "particle3d/Particle3D.h"
#include "particle3d/particleMath.h"
#include "particle3d/renderers/Particle3DRender.h"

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
    template <typename Particles>
    void draw(Renderer& renderer, const Mat4& transform, const Particles& particles, const Particle3DRender& render) {
        const Quaternion rotation = ps::rotationOf(transform);
        size_t index = 0;
        for (const Particle3D& particle : particles) {
            Sprite3D* model = getModel(index++, render);
            if (!model) return;
            dress(*model, particle, render);
            place(*model, particle, rotation, renderer, render.getDrawSettings().overlay);
        }
    }
    /// A model that couldn't be loaded isn't looked for again until then.
    void tryAgain() { _failed = false; }
    /// The next draw makes new ones.
    void clear();

private:
    /// The next one is made when it is asked for; null when the file can't be loaded.
    Sprite3D* getModel(size_t index, const Particle3DRender& render);
    static void dress(Sprite3D& model, const Particle3D& particle, const Particle3DRender& render);
    static void place(Sprite3D& model, const Particle3D& particle, const Quaternion& rotation, Renderer& renderer,
                      bool overlay);

    std::vector<RefPtr<Sprite3D>> _spriteList;
    bool _failed = false;
};

}  // namespace engine
