#include "skeleton/SpineAnimationManager.h"

#include <rapidjson/error/en.h>

#include <map>

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/JsonValue.h"
#include "skeleton/SpineAnimationExtend.h"

namespace engine::spine {

static SpineAnimationManager* instance = nullptr;

SpineAnimationManager* SpineAnimationManager::getInstance() {
    if (!instance) instance = new SpineAnimationManager;
    return instance;
}

void SpineAnimationManager::destroyInstance() {
    if (instance) std::exchange(instance, nullptr)->release();
}

static bool isBinary(const std::string& skeletonFile) {
    return skeletonFile.ends_with(".skel");
}

std::string SpineAnimationManager::getSpineVersion(const std::string& skeletonFile) const {
    if (!isBinary(skeletonFile) && !skeletonFile.ends_with(".json")) return {};
    const Data content = FileUtils::getInstance()->getDataFromFile(skeletonFile);
    if (content.isNull()) return {};
    return isBinary(skeletonFile) ? spSkeletonBinary_readVersion3_2_01(content.text())
                                  : spSkeletonJson_readVersion3_2_01(content.text());
}

/// Why a file names no version.
static std::string problemOf(const std::string& skeletonFile) {
    if (!isBinary(skeletonFile) && !skeletonFile.ends_with(".json")) return "it is neither .json nor .skel";
    const Data content = FileUtils::getInstance()->getDataFromFile(skeletonFile);
    if (content.isNull()) return "it is missing or empty";
    const rapidjson::Document document = isBinary(skeletonFile) ? rapidjson::Document() : parseJson(content.text());
    if (!document.HasParseError()) return "it is no skeleton, for it names no version";
    return StringUtils::format("%s (%zu)", rapidjson::GetParseError_En(document.GetParseError()),
                               document.GetErrorOffset());
}

template <typename T>
T* SpineAnimationManager::create(const std::string& skeletonFile, const std::string& atlasFile, float scale) const {
    static const std::map<std::string, SkeletonDataReaders> readers = {
        {"3.4.02", {spSkeletonJson_readSkeletonData3_4_02, spSkeletonBinary_readSkeletonData3_2_01}},
        {"3.2.01", {spSkeletonJson_readSkeletonData3_2_01, spSkeletonBinary_readSkeletonData3_2_01}},
    };
    const std::string version = getSpineVersion(skeletonFile);
    const auto found = readers.find(version);
    if (found == readers.end()) {
        if (version.empty()) {
            logError("Spine: %s: %s", skeletonFile.c_str(), problemOf(skeletonFile).c_str());
        } else {
            logError("SPINE ERROR: unsuported spine version %s !!! %s", version.c_str(), skeletonFile.c_str());
        }
        return nullptr;
    }
    const ReadSkeletonData read = isBinary(skeletonFile) ? found->second.binary : found->second.json;
    return autoreleased(new T, [&](T& node) { return node.initWithFile(read, skeletonFile, atlasFile, scale); });
}

SpineAnimation* SpineAnimationManager::createWithFile(const std::string& skeletonFile, const std::string& atlasFile,
                                                      float scale) const {
    return create<SpineAnimation>(skeletonFile, atlasFile, scale);
}

SpineAnimationExtend* SpineAnimationManager::createFromSpriteFrame(const std::string& skeletonFile,
                                                                   const std::string& atlasFile, float scale) const {
    return create<SpineAnimationExtend>(skeletonFile, atlasFile, scale);
}

}  // namespace engine::spine
