#include "armature/data/ArmatureDataManager.h"

#include "armature/data/SpriteSheetKeeper.h"
#include "armature/files/DataReaderHelper.h"
#include "base/once.h"
#include "scene/Director.h"
#include "script/ScriptCallback.h"

namespace engine::armature {

static ArmatureDataManager* dataManager = nullptr;

ArmatureDataManager* ArmatureDataManager::getInstance() {
    once([] { Director::addResetStep(ResetStep::RESOURCES, destroyInstance); });
    if (!dataManager) dataManager = new ArmatureDataManager;
    return dataManager;
}

void ArmatureDataManager::destroyInstance() {
    SpriteSheetKeeper::purge();
    DataReaderHelper::purge();
    if (dataManager) std::exchange(dataManager, nullptr)->release();
}

bool ArmatureDataManager::init() {
    _armatures.clear();
    _animations.clear();
    _textures.clear();
    return true;
}

void ArmatureDataManager::beginFile(const std::string& filePath, bool autoLoadSpriteSheets) {
    addFileRecord(filePath);
    _autoLoadSpriteSheets = autoLoadSpriteSheets;
}

void ArmatureDataManager::addArmatureFileInfo(const std::string& filePath) {
    beginFile(filePath, true);
    DataReaderHelper::getInstance()->loadFile(filePath);
}

void ArmatureDataManager::addArmatureFileInfo(const std::string& imagePath, const std::string& plistPath,
                                              const std::string& filePath) {
    beginFile(filePath, false);
    DataReaderHelper::getInstance()->loadFile(filePath);
    addSpriteFrameFromFile(plistPath, imagePath, filePath);
}

void ArmatureDataManager::addArmatureFileInfoAsync(const std::string& filePath, PyObject* callback, int argument) {
    addArmatureFileInfoAsync(filePath, [script = ScriptCallback(callback), argument](float progress) {
        script.call("(if)", argument, progress);
    });
}

void ArmatureDataManager::addArmatureFileInfoAsync(const std::string& filePath, LoadCallback callback) {
    beginFile(filePath, true);
    DataReaderHelper::getInstance()->loadFileAsync("", "", filePath, std::move(callback));
}

void ArmatureDataManager::addArmatureFileInfoAsync(const std::string& imagePath, const std::string& plistPath,
                                                   const std::string& filePath, LoadCallback callback) {
    beginFile(filePath, false);
    addSpriteFrameFromFile(plistPath, imagePath, filePath);
    DataReaderHelper::getInstance()->loadFileAsync(imagePath, plistPath, filePath, std::move(callback));
}

void ArmatureDataManager::removeArmatureFileInfo(const std::string& filePath) {
    const ArmatureFileRecord record = std::move(_files[filePath]);
    _files.erase(filePath);
    for (const std::string& name : record.armatureNames) _armatures.removeOfFile(name, filePath);
    for (const std::string& name : record.animationNames) _animations.removeOfFile(name, filePath);
    for (const std::string& name : record.textureNames) _textures.removeOfFile(name, filePath);
    for (const std::string& plist : record.plistPaths) {
        if (!isSheetInUse(plist)) SpriteSheetKeeper::getInstance()->removeSpriteSheet(plist);
    }
    DataReaderHelper::getInstance()->forgetFile(filePath);
}

bool ArmatureDataManager::isSheetInUse(const std::string& plistPath) const {
    return std::ranges::any_of(
        _files, [&](const auto& file) { return std::ranges::count(file.second.plistPaths, plistPath) > 0; });
}

void ArmatureDataManager::addArmatureData(const std::string& name, ArmatureData* data, const std::string& filePath) {
    _files[filePath].armatureNames.push_back(name);
    _armatures.add(name, data, filePath);
}

void ArmatureDataManager::addAnimationData(const std::string& name, AnimationData* data, const std::string& filePath) {
    _files[filePath].animationNames.push_back(name);
    _animations.add(name, data, filePath);
}

void ArmatureDataManager::addTextureData(const std::string& name, TextureData* data, const std::string& filePath) {
    _files[filePath].textureNames.push_back(name);
    _textures.add(name, data, filePath);
}

void ArmatureDataManager::addSpriteFrameFromFile(const std::string& plistPath, const std::string& imagePath,
                                                 const std::string& filePath) {
    _files[filePath].plistPaths.push_back(plistPath);
    SpriteSheetKeeper::getInstance()->addSpriteSheet(plistPath, imagePath);
}

}  // namespace engine::armature
