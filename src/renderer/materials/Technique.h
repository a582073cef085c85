#pragma once

#include "base/Vector.h"
#include "renderer/RenderState.h"
#include "renderer/materials/Pass.h"

namespace engine {

class Material;

/// A way to draw a material's meshes: passes, drawn one over the other.
class Technique : public RenderState {
public:
    static Technique* create(Material* material);
    /// With one pass.
    static Technique* createWithGLProgramState(Material* material, GLProgramState* programState);
    ~Technique() override;
    Technique* clone() const;

    /// A pass that belonged to another technique takes this one's states from now on.
    void addPass(Pass* pass);
    void addPassToFront(Pass* pass);
    const Vector<Pass*>& getPasses() const { return _passes; }
    ssize_t getPassCount() const { return _passes.size(); }
    Pass* getPassByIndex(ssize_t index) const { return _passes.at(index); }

private:
    Technique() = default;

    Vector<Pass*> _passes;
};

}  // namespace engine
