#include "text/FontAtlasCache.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "base/StringUtils.h"
#include "base/once.h"
#include "math/Vec2.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "text/FontAtlas.h"
#include "text/FontCharMap.h"
#include "text/FontFNT.h"
#include "text/FontFreeType.h"

namespace engine {

/// An atlas and how many hold it.
struct SharedAtlas {
    RefPtr<FontAtlas> atlas;
    int holders = 0;
};
static std::unordered_map<std::string, SharedAtlas> atlases;

static void registerCleaning() {
    Director::addCachePurge(Director::PURGE_OTHERS, [] {
        FontFNT::purgeCachedData();
        FontAtlasCache::purgeCachedData();
    });
    Director::addResetStep(ResetStep::RESOURCES, [] {
        FontFNT::purgeCachedData();
        FontAtlasCache::purgeCachedData();
        FontFreeType::releaseLibrary();
    });
}

template <typename FontMaker>
static FontAtlas* findOrMake(const std::string& key, FontMaker makeFont) {
    once([] { registerCleaning(); });

    auto found = atlases.find(key);
    if (found == atlases.end()) {
        Font* font = makeFont();
        const RefPtr<FontAtlas> atlas = font ? font->createFontAtlas() : nullptr;
        if (!atlas) return nullptr;
        found = atlases.emplace(key, SharedAtlas{atlas}).first;
    }
    ++found->second.holders;
    return found->second.atlas;
}

FontAtlas* FontAtlasCache::getFontAtlasTTF(const TrueTypeConfig& config) {
    const std::string key = (config.usesDistanceField() ? "distance " : "") + config.fontFilePath;
    return findOrMake(key, [&] { return FontFreeType::create(config); });
}

FontAtlas* FontAtlasCache::getFontAtlasFNT(const std::string& file, const Vec2& imageOffset) {
    const std::string key = StringUtils::format("%.2f %.2f %s", imageOffset.x, imageOffset.y, file.c_str());
    return findOrMake(key, [&] { return FontFNT::create(file, imageOffset); });
}

FontAtlas* FontAtlasCache::getFontAtlasCharMap(const std::string& plist) {
    return findOrMake(plist, [&] { return FontCharMap::create(plist); });
}

FontAtlas* FontAtlasCache::getFontAtlasCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startChar) {
    if (!texture) return nullptr;
    const std::string key =
        StringUtils::format("texture %d %d %d %d", texture->getObjectId(), itemWidth, itemHeight, startChar);
    return findOrMake(key, [&] { return FontCharMap::create(texture, itemWidth, itemHeight, startChar); });
}

FontAtlas* FontAtlasCache::getFontAtlasCharMap(const std::string& imageFile, int itemWidth, int itemHeight,
                                               int startChar) {
    const std::string key = StringUtils::format("%d %d %d %s", itemWidth, itemHeight, startChar, imageFile.c_str());
    return findOrMake(key, [&] { return FontCharMap::create(imageFile, itemWidth, itemHeight, startChar); });
}

bool FontAtlasCache::releaseFontAtlas(FontAtlas* atlas) {
    const auto found = std::find_if(atlases.begin(), atlases.end(),
                                    [atlas](const auto& entry) { return entry.second.atlas == atlas; });
    if (found == atlases.end()) return false;
    if (--found->second.holders == 0) atlases.erase(found);
    return true;
}

void FontAtlasCache::purgeCachedData() {
    for (const auto& [key, shared] : atlases) shared.atlas->purge();
}

}  // namespace engine
