#include "animation/nodes/makePartNode.h"

#include "animation/nodes/CAniSprite.h"
#include "animation/nodes/Follower.h"
#include "animation/nodes/PartPicture.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/folderOf.h"
#include "skeleton/SpineAnimationExtend.h"
#include "skeleton/SpineAnimationManager.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/animated/AdvanceSprite.h"
#include "sprites/effects/StretchySprite.h"

namespace engine::extension {

// --- Sprites ---

template <typename T>
static T* makeSprite(const PartDescription& part) {
    T* sprite = T::create();
    // Also the sheets that only later pictures need.
    if (part.has(LOAD_ASYNC)) PartPicture("", part).AsyncLoadAllPlist(*sprite);
    PartPicture(part.files[0], part).showOn(*sprite);
    return sprite;
}

template <typename T>
static Node* makeStretchySprite(const PartDescription& part) {
    auto* sprite = makeSprite<StretchySprite<T>>(part);
    sprite->setStretchSize(part.size);
    return sprite;
}

static Node* makeAniSprite(const PartDescription& part) {
    auto* sprite = makeSprite<CAniSprite>(part);
    sprite->setAdditive(part.allowedBlendMode() != 0);
    return sprite;
}

static Node* makeAdvanceSprite(const PartDescription& part) {
    AdvanceSprite* sprite = AdvanceSprite::create();
    part.has(LOAD_ASYNC) ? sprite->initWithAnimConfigAsync(part.files[0]) : sprite->initWithAnimConfig(part.files[0]);
    applyBlendMode(*sprite, part.allowedBlendMode());
    return sprite;
}

// --- Particles ---

/// Is the picture that the particle file names a sprite frame? Loads the part's sheets to find out.
static bool particleTextureFromFrame(const PartDescription& part) {
    const std::string& file = part.files[0];
    const ValueMap settings = FileUtils::getInstance()->getValueMapFromFile(file);
    const auto texture = settings.find("textureFileName");
    if (texture == settings.end()) return false;
    const std::string folder = part.has(LOAD_KEEP_PATHS) ? folderOf(file) : "";
    const std::string name = folder + texture->second.asString();
    if (name.empty()) return false;
    SpriteFrameCache& frames = *SpriteFrameCache::getInstance();
    if (frames.getSpriteFrameByName(name)) return true;
    for (const std::string& plist : part.plists) frames.addSpriteFramesWithFile(plist);
    return frames.getSpriteFrameByName(name) != nullptr;
}

/// Without a usable file it is an effect that emits nothing.
template <typename T>
static Node* makeParticles(const PartDescription& part, const char* operation, const char* endOfWarning) {
    if (animationLimits.noParticle) return nullptr;
    const std::string& file = part.files[0];
    const auto warn = [&](const char* problem) {
        logError("Warning: COneAnim: %s: %s: %s%s", operation, problem, file.c_str(), endOfWarning);
        return T::create();
    };
    if (!FileUtils::getInstance()->isFileExist(file)) return warn("Can not find particle path");
    T* particles = T::create(file, particleTextureFromFrame(part));
    if (!particles) return warn("Can not load particle");
    particles->stopSystem(false);  // Until an action switches it on.
    if (part.allowedBlendMode() != 0) particles->setBlendAdditive(true);
    if (part.particlePositionType) particles->setPositionType(*part.particlePositionType);
    return particles;
}

// --- The others ---

static Node* makeSkeleton(const PartDescription& part) {
    std::string atlas = part.files.size() == 2 ? part.files[1] : "";
    for (const std::string& plist : part.plists) {
        if (plist.find(".atlas") == plist.npos) {
            SpriteFrameCache::getInstance()->addSpriteFramesWithFile(plist);
        } else if (atlas.empty()) {
            atlas = plist;
        }
    }
    auto* skeleton = spine::SpineAnimationManager::getInstance()->createFromSpriteFrame(part.files[0], atlas, 1);
    const std::optional<BlendFunc> blend = blendFuncOfMode(part.allowedBlendMode());
    if (skeleton && blend) skeleton->setBlendFunc(*blend);
    return skeleton;
}

static Node* makeNestedSet(const PartDescription& part) {
    CAnimSet* set = CAnimSet::create();
    set->initWithFile(part.files[0], part.loadFlags);
    return set;
}

Node* makePartNode(const PartDescription& part) {
    const bool shader = part.has(LOAD_SHADER_SPRITES);
    switch (part.kind) {
        case PartKind::SPRITE:
            return shader ? makeSprite<ShaderSprite>(part) : makeSprite<Sprite>(part);
        case PartKind::SHADER_SPRITE:
            return makeSprite<ShaderSprite>(part);
        case PartKind::FOLLOWER_SPRITE:
            if (shader) return makeSprite<CBroShaderSprite>(part);
            return makeSprite<CBroSprite>(part);
        case PartKind::STRETCHY_SPRITE:
            return shader ? makeStretchySprite<ShaderSprite>(part) : makeStretchySprite<Sprite>(part);
        case PartKind::STRETCHY_SHADER_SPRITE:
            return makeStretchySprite<ShaderSprite>(part);
        case PartKind::ANI_SPRITE:
            return makeAniSprite(part);
        case PartKind::ADVANCE_SPRITE:
            return makeAdvanceSprite(part);
        case PartKind::PARTICLES:
            return makeParticles<ParticleSystemQuad>(part, "CreateParticle", "");
        case PartKind::FOLLOWER_PARTICLES:
            return makeParticles<CBroPartSysQuad>(part, "CreateBrotherParticle", "\n");
        case PartKind::SKELETON:
            return makeSkeleton(part);
        case PartKind::NESTED_SET:
            return makeNestedSet(part);
        default:
            return nullptr;
    }
}

}  // namespace engine::extension
