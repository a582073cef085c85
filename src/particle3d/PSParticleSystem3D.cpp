#include "particle3d/PSParticleSystem3D.h"

#include "base/autoreleased.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/folderOf.h"
#include "particle3d/script/PSMaterialCache.h"
#include "particle3d/script/PSParticleSystem3DTranslator.h"
#include "particle3d/script/PSScriptCompiler.h"

namespace engine {

PSParticleSystem3D* PSParticleSystem3D::create() {
    return autoreleased(new PSParticleSystem3D);
}

PSParticleSystem3D* PSParticleSystem3D::create(const std::string& filePath) {
    PSParticleSystem3D* system = create();
    return system->initWithFilePath(filePath) ? system : nullptr;
}

PSParticleSystem3D* PSParticleSystem3D::create(const std::string& filePath, const std::string& materialPath) {
    PSParticleSystem3D* system = create();
    return system->initWithFilePathAndMaterialPath(filePath, materialPath) ? system : nullptr;
}

bool PSParticleSystem3D::initWithFilePath(const std::string& filePath) {
    const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(filePath);
    const std::string folder = folderOf(fullPath);
    const std::string above = folderOf(folder.substr(0, folder.size() - 1));
    PSMaterialCache::getInstance()->loadMaterialsFromSearchPaths(above + "materials");
    return initSystem(fullPath);
}

bool PSParticleSystem3D::initWithFilePathAndMaterialPath(const std::string& filePath, const std::string& materialPath) {
    FileUtils* files = FileUtils::getInstance();
    const bool hasMaterials = PSMaterialCache::getInstance()->loadMaterials(files->fullPathForFilename(materialPath));
    if (!hasMaterials && !materialPath.empty()) {
        logError("ERROR: ParticleSystem3D can't load the materials %s", materialPath.c_str());
    }
    return initSystem(files->fullPathForFilename(filePath));
}

bool PSParticleSystem3D::initSystem(const std::string& fullPath) {
    bool isFirstCompile;
    const PSAbstractNode::List* statements = PSScriptCompiler::getInstance()->compile(fullPath, isFirstCompile);
    if (!statements) return false;
    PSParticleSystem3DTranslator translator(*this, _textureFolder.empty() ? folderOf(fullPath) : _textureFolder);
    for (const auto& block : *statements) {
        translator.translate(*block);
        block->logMisunderstood(fullPath, {"system"});
    }
    // A brace too few, or some other file altogether.
    return !_name.empty();
}

void PSParticleSystem3D::setTextureFolder(const std::string& folder) {
    _textureFolder = folder.empty() || folder.ends_with('/') ? folder : folder + '/';
}

void PSParticleSystem3D::update(float dt) {
    const bool endIsAwaited = _parent && (hasFinishTarget() || isAutoRemoveOnFinish());
    if (!endIsAwaited || !isEnabled() || getState() != State::RUNNING || !hasFinished()) {
        return ParticleSystem3D::update(dt);
    }
    // Before the target is told, so that it can start the system again.
    stopParticleSystem();
    reportFinish(*this, [this] { return getState() == State::STOP; });
}

bool PSParticleSystem3D::hasFinished() const {
    const auto any = [this](auto&& applies) {
        return anySystem([&](const ParticleSystem3D& system) { return applies(system.getTechnique()); });
    };
    return any([](const PSTechnique& technique) { return technique.hasEmitted(); }) &&
           !any([](const PSTechnique& technique) { return technique.getAliveParticleCount() > 0; }) &&
           !any([](const PSTechnique& technique) { return technique.willEmit(); }) && !isRepeat("");
}

}  // namespace engine
