#include "renderer/materials/Material.h"

#include <algorithm>

#include "base/autoreleased.h"
#include "files/FileUtils.h"
#include "files/Properties.h"
#include "renderer/materials/readMaterial.h"

namespace engine {

Material::Material() {
    getStateBlock()->forceAll();
}

Material::~Material() {
    for (Technique* technique : _techniques) disown(*technique);
}

Material* Material::createWithGLStateProgram(GLProgramState* programState) {
    auto* material = autoreleased(new Material);
    material->initWithGLProgramState(programState);
    return material;
}

Material* Material::createWithFilename(const std::string& path) {
    const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
    if (fullPath.empty()) return nullptr;
    return autoreleased(new Material, &Material::initWithFile, fullPath);
}

Material* Material::createWithProperties(Properties* properties) {
    auto* material = autoreleased(new Material);
    material->initWithProperties(properties);
    return material;
}

void Material::initWithGLProgramState(GLProgramState* programState) {
    addTechnique(Technique::createWithGLProgramState(this, programState));
    _currentTechnique = _techniques.back();
}

bool Material::initWithFile(const std::string& path) {
    const std::unique_ptr<Properties> file = Properties::createNonRefCounted(path);
    if (!file) return false;
    // The file itself is a block without a keyword, around the material's.
    Properties* properties = file->getNamespace().empty() ? file->getNextNamespace() : file.get();
    if (!properties) return false;
    initWithProperties(properties);
    return true;
}

void Material::initWithProperties(Properties* properties) {
    if (properties) return readMaterial(*properties, *this);
    addTechnique(Technique::create(this));
    _currentTechnique = _techniques.back();
    _placeholder = true;
}

Material* Material::clone() const {
    auto* material = autoreleased(new Material);
    cloneInto(material);
    return material;
}

void Material::cloneInto(Material* target) const {
    RenderState::cloneInto(target);
    for (const Technique* technique : _techniques) target->addTechnique(technique->clone());
    if (_currentTechnique) target->setTechnique(_currentTechnique->getName());
    target->_custom = _custom;
    target->_placeholder = _placeholder;
}

// --- Techniques ---

Technique* Material::getTechniqueByName(const std::string& name) const {
    const auto found =
        std::ranges::find_if(_techniques, [&](const Technique* technique) { return technique->getName() == name; });
    return found == _techniques.end() ? nullptr : *found;
}

void Material::setTechnique(const std::string& name) {
    if (Technique* technique = getTechniqueByName(name)) _currentTechnique = technique;
}

void Material::addTechnique(Technique* technique) {
    technique->setParent(this);
    _techniques.pushBack(technique);
}

void Material::removeTechnique(Technique* technique) {
    const ssize_t index = _techniques.getIndex(technique);
    if (index < 0) return;
    disown(*technique);
    const bool wasCurrent = technique == _currentTechnique;
    _techniques.erase(index);
    if (wasCurrent) _currentTechnique = getTechniqueByName("");
}

}  // namespace engine
