#include "armature/data/SpriteSheetKeeper.h"

#include "files/FileUtils.h"
#include "sprites/SpriteFrameCache.h"

namespace engine::armature {

static SpriteSheetKeeper* sheetKeeper = nullptr;

SpriteSheetKeeper* SpriteSheetKeeper::getInstance() {
    if (!sheetKeeper) sheetKeeper = new SpriteSheetKeeper;
    return sheetKeeper;
}

void SpriteSheetKeeper::purge() {
    if (!sheetKeeper) return;
    for (const auto& [path, frames] : sheetKeeper->_sheets)
        SpriteFrameCache::getInstance()->removeSpriteFramesFromFile(path);
    delete std::exchange(sheetKeeper, nullptr);
}

void SpriteSheetKeeper::addSpriteSheet(const std::string& plistPath, const std::string& imagePath) {
    if (imagePath.empty()) {
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(plistPath);
    } else {
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(plistPath, imagePath);
    }
    retainSheetFrames(plistPath);
}

void SpriteSheetKeeper::removeSpriteSheet(const std::string& plistPath) {
    SpriteFrameCache::getInstance()->removeSpriteFramesFromFile(plistPath);
    releaseSheetFrames(plistPath);
}

void SpriteSheetKeeper::retainSheetFrames(const std::string& plistPath) {
    if (_sheets.contains(plistPath)) return;
    const ValueMap list = FileUtils::getInstance()->getValueMapFromFile(plistPath);
    const auto frames = list.find("frames");
    if (frames == list.end() || frames->second.getType() != Value::Type::MAP) return;
    auto& held = _sheets[plistPath];
    for (const auto& [name, description] : frames->second.asValueMap()) {
        held.emplace_back(SpriteFrameCache::getInstance()->getSpriteFrameByName(name));
    }
}

void SpriteSheetKeeper::releaseSheetFrames(const std::string& plistPath) {
    _sheets.erase(plistPath);
}

}  // namespace engine::armature
