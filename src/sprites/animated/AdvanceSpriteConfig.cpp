#include "sprites/animated/AdvanceSpriteConfig.h"

#include <cmath>
#include <cstdlib>
#include <string_view>

#include "base/gbk.h"
#include "base/log.h"
#include "base/utils.h"
#include "files/FileUtils.h"
#include "files/parseXml.h"
#include "files/readXmlFileData.h"
#include "sprites/animated/AdvanceSpriteAnimation.h"

namespace engine::extension {

using Element = rapidxml::xml_node<>;

static int readNumber(const Element& element, const char* name, int whenAbsent) {
    return element.first_attribute(name) ? std::atoi(attributeText(element, name)) : whenAbsent;
}

static Vec2 readOffset(const char* text) {
    float place[] = {0, 0};
    if (*text == '(') utils::readNumbers(text + 1, place);
    return std::isfinite(place[0]) && std::isfinite(place[1]) ? Vec2(place[0], 0 - place[1]) : Vec2();
}

static AdvanceSpriteFrameConfig readFrame(const Element& frame) {
    return {.id = attributeText(frame, "id"),
            .offset = readOffset(attributeText(frame, "offset")),
            .circleCount = std::max(readNumber(frame, "circlecount", 1), 1),
            .isKeyFrame = readNumber(frame, "iskeyframe", 0) != 0,
            .isVisible = readNumber(frame, "isvisible", 1) != 0,
            .description = GBKToUTF8(attributeText(frame, "framedescription"))};
}

static AdvanceSpriteAnimConfig readAnimation(const Element& element) {
    AdvanceSpriteAnimConfig animation{
        .framesPerSecond = readNumber(element, "framesPerSecond", AdvanceSpriteAnimation::defaultFramesPerSecond),
        .flipX = readNumber(element, "flipX", 0) != 0,
        .flipY = readNumber(element, "flipY", 0) != 0,
        .frames = {}};
    for (const Element* frame = element.first_node("frame"); frame; frame = frame->next_sibling("frame")) {
        if (frame->first_attribute("id")) animation.frames.push_back(readFrame(*frame));
    }
    return animation;
}

std::shared_ptr<AdvanceSpriteConfig> AdvanceSpriteConfig::parseConfigData(const std::string& fullPath) {
    std::vector<char> text = readXmlFileData(fullPath);
    rapidxml::xml_document<> document;
    if (text[0] == '\0' || !parseXml(document, text.data(), fullPath)) {
        logError("ERROR:loadConfigData load error:%s", fullPath.c_str());
        return nullptr;
    }
    const Element* root = document.first_node("Animations");
    const Element* plist = root ? root->first_node("Plist") : nullptr;
    if (!plist) {
        logError("AdvanceSpriteCache::parseConfigData is not a valid anim config:%s", fullPath.c_str());
        return nullptr;
    }
    auto config = std::make_shared<AdvanceSpriteConfig>();
    config->plistPath = attributeText(*plist, "path");
    for (const Element* anim = root->first_node("Anim"); anim; anim = anim->next_sibling("Anim")) {
        if (anim->first_attribute("name")) config->anims[attributeText(*anim, "name")] = readAnimation(*anim);
    }
    return config;
}

static std::string sheetBeside(std::string name) {
    for (const std::string_view suffix : {".xml", ".motf"}) {
        if (const size_t at = name.find(suffix); at != name.npos) return name.replace(at, suffix.size(), ".plist");
    }
    return name;
}

void AdvanceSpriteConfig::resolvePlistPath(const std::string& configName) {
    FileUtils* files = FileUtils::getInstance();
    if (plistPath.empty() || files->isFileExist(plistPath)) return;
    plistPath = sheetBeside(configName);
    if (files->isFileExist(plistPath)) return;
    log("ERROR:advanceSprite--Can not find plist file!");
    plistPath.clear();
}

}  // namespace engine::extension
