#include "particle3d/script/PSMaterialCache.h"

#include <filesystem>

#include "files/FileUtils.h"
#include "particle3d/script/PSMaterialTranslator.h"
#include "particle3d/script/PSScriptCompiler.h"
#include "scene/Director.h"

namespace engine {

PSMaterialCache* PSMaterialCache::getInstance() {
    static PSMaterialCache cache = [] {
        Director::addResetStep(ResetStep::RESOURCES, purgeParticle3DCaches);
        return PSMaterialCache();
    }();
    return &cache;
}

bool PSMaterialCache::loadMaterials(const std::string& fullPath) {
    bool isFirstCompile;
    const PSAbstractNode::List* statements = PSScriptCompiler::getInstance()->compile(fullPath, isFirstCompile);
    if (!statements) return false;
    if (!isFirstCompile) return true;
    for (const auto& block : *statements) {
        if (block->isObject("material")) addMaterial(PSMaterialTranslator::translate(*block, fullPath));
        // A file may hold systems too, which are read apart.
        if (!block->isObject("system")) block->logMisunderstood(fullPath, {"material"});
    }
    return true;
}

void PSMaterialCache::loadMaterialsFromSearchPaths(const std::string& folder) {
    if (!_loadedFolders.insert(folder).second) return;
    // In the order of their names, so that the same material wins on every machine.
    std::set<std::string> files;
    std::error_code error;
    for (std::filesystem::recursive_directory_iterator entry(folder, error), end; entry != end;
         entry.increment(error)) {
        if (FileUtils::getInstance()->getFileExtension(entry->path()) == ".material") files.insert(entry->path());
    }
    for (const std::string& file : files) loadMaterials(file);
}

const PSMaterial* PSMaterialCache::getMaterial(const std::string& name) const {
    const auto found = _materials.find(name);
    return found == _materials.end() ? nullptr : &found->second;
}

void PSMaterialCache::removeAllMaterials() {
    _materials.clear();
    _loadedFolders.clear();
}

void purgeParticle3DCaches() {
    PSScriptCompiler::getInstance()->clearCompiledScripts();
    PSMaterialCache::getInstance()->removeAllMaterials();
}

}  // namespace engine
