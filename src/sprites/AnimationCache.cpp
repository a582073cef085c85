#include "sprites/AnimationCache.h"

#include "base/once.h"
#include "base/valueOf.h"
#include "files/FileUtils.h"
#include "scene/Director.h"
#include "sprites/SpriteFrameCache.h"

namespace engine {

static AnimationCache* animationCache = nullptr;

AnimationCache* AnimationCache::getInstance() {
    once([] { Director::addResetStep(ResetStep::CACHES, destroyInstance); });
    if (!animationCache) animationCache = new AnimationCache;
    return animationCache;
}

void AnimationCache::destroyInstance() {
    if (animationCache) animationCache->release();
    animationCache = nullptr;
}

/// Frames by name, each for the same time. Null when none of them is known.
static Animation* readFirstFormat(const ValueMap& description) {
    Vector<AnimationFrame*> frames;
    for (const Value& name : valueOf(description, "frames").asValueVector()) {
        SpriteFrame* frame = SpriteFrameCache::getInstance()->getFrameOrLog(name.asString());
        if (frame) frames.pushBack(AnimationFrame::create(frame, 1));
    }
    return frames.empty() ? nullptr : Animation::create(frames, valueOf(description, "delay").asFloat(), 1);
}

/// Frames with times and notifications of their own.
static Animation* readSecondFormat(const ValueMap& description) {
    const ValueVector& list = valueOf(description, "frames").asValueVector();
    if (list.empty()) return nullptr;
    Vector<AnimationFrame*> frames;
    for (const Value& item : list) {
        const ValueMap& values = item.asValueMap();
        SpriteFrame* frame = SpriteFrameCache::getInstance()->getFrameOrLog(valueOf(values, "spriteframe").asString());
        if (!frame) continue;
        frames.pushBack(AnimationFrame::create(frame, valueOf(values, "delayUnits").asFloat(),
                                               valueOf(values, "notification").asValueMap()));
    }
    const Value& loops = valueOf(description, "loops");
    Animation* animation = Animation::create(frames, valueOf(description, "delayPerUnit").asFloat(),
                                             loops.isNull() ? 1 : static_cast<unsigned>(loops.asInt()));
    animation->setRestoreOriginalFrame(valueOf(description, "restoreOriginalFrame").asBool());
    return animation;
}

void AnimationCache::addAnimationsWithFile(const std::string& plist) {
    addAnimationsWithDictionary(FileUtils::getInstance()->getValueMapFromFile(plist), plist);
}

void AnimationCache::addAnimationsWithDictionary(const ValueMap& dictionary, const std::string& plist) {
    int format = 1;
    if (const ValueMap& properties = valueOf(dictionary, "properties").asValueMap(); !properties.empty()) {
        format = valueOf(properties, "format").asInt();
        for (const Value& sheet : valueOf(properties, "spritesheets").asValueVector()) {
            SpriteFrameCache::getInstance()->addSpriteFramesWithFile(
                FileUtils::getInstance()->fullPathFromRelativeFile(sheet.asString(), plist));
        }
    }
    if (format != 1 && format != 2) return;
    for (const auto& [name, description] : valueOf(dictionary, "animations").asValueMap()) {
        const ValueMap& values = description.asValueMap();
        if (Animation* animation = format == 1 ? readFirstFormat(values) : readSecondFormat(values)) {
            addAnimation(animation, name);
        }
    }
}

}  // namespace engine
