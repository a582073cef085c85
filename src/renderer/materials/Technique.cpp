#include "renderer/materials/Technique.h"

#include "base/autoreleased.h"
#include "renderer/materials/Material.h"

namespace engine {

Technique* Technique::create(Material* material) {
    auto* technique = autoreleased(new Technique);
    technique->setParent(material);
    return technique;
}

Technique* Technique::createWithGLProgramState(Material* material, GLProgramState* programState) {
    Technique* technique = create(material);
    technique->addPass(Pass::createWithGLProgramState(technique, programState));
    return technique;
}

Technique::~Technique() {
    for (Pass* pass : _passes) disown(*pass);
}

Technique* Technique::clone() const {
    Technique* technique = create(nullptr);
    cloneInto(technique);
    for (const Pass* pass : _passes) technique->addPass(pass->clone());
    return technique;
}

void Technique::addPass(Pass* pass) {
    pass->setParent(this);
    _passes.pushBack(pass);
}

void Technique::addPassToFront(Pass* pass) {
    pass->setParent(this);
    _passes.insert(0, pass);
}

}  // namespace engine
