#include "animation/nodes/PartPicture.h"

#include <algorithm>
#include <bit>
#include <map>

#include "base/log.h"
#include "base/once.h"
#include "renderer/gl.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "sprites/Sprite.h"
#include "sprites/SpriteFrameCache.h"

namespace engine::extension {

std::optional<BlendFunc> blendFuncOfMode(uint8_t mode) {
    static constexpr BlendFunc funcs[] = {
        {GL_SRC_ALPHA, GL_ONE}, {GL_ONE, GL_ONE}, {GL_SRC_COLOR, GL_ONE_MINUS_SRC_ALPHA}};
    if (mode == 0) return std::nullopt;
    return mode <= std::size(funcs) ? funcs[mode - 1] : BlendFunc::ALPHA_PREMULTIPLIED;
}

void applyBlendMode(Sprite& sprite, uint8_t mode) {
    if (const std::optional<BlendFunc> blend = blendFuncOfMode(mode)) sprite.setBlendFunc(*blend);
}

bool hasPicture(const Sprite& sprite) {
    return sprite.getTexture() && !sprite.getTextureRect().size.equals(Size::ZERO);
}

// --- Sheets on their way ---

namespace {

struct PlistFrameRequest {
    RefPtr<Sprite> sprite;
    std::string frameName;
    uint8_t blendMode;
};

/// Who waits, by sheet. A sheet is here for as long as it is loading.
std::map<std::string, std::vector<PlistFrameRequest>>& pendingPlists() {
    static auto* pending = new std::map<std::string, std::vector<PlistFrameRequest>>;
    // The loads are dropped with the scripts.
    once([] { Director::addResetStep(ResetStep::SCRIPTS, [] { pending->clear(); }); });
    return *pending;
}

void withdrawRequests(const Sprite& sprite) {
    for (auto& [plist, requests] : pendingPlists()) {
        std::erase_if(requests, [&](const PlistFrameRequest& request) { return request.sprite == &sprite; });
    }
}

bool isWaiting(const Sprite& sprite) {
    return std::ranges::any_of(pendingPlists(), [&](const auto& pending) {
        return std::ranges::find(pending.second, &sprite, &PlistFrameRequest::sprite) != pending.second.end();
    });
}

void reportMissing(const std::string& frameName) {
    if (!frameName.empty()) logError("CAnimSet: No sheet has the picture %s", frameName.c_str());
}

void onPlistLoaded(const std::string& plist) {
    const auto waiting = pendingPlists().extract(plist);
    if (!waiting) return;
    const bool isLoaded = SpriteFrameCache::getInstance()->isPlistInfoCached(plist);
    if (!isLoaded) logError("CAnimSet: The sheet can't be loaded: %s", plist.c_str());
    for (const auto& [sprite, frameName, blendMode] : waiting.mapped()) {
        SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(frameName);
        if (!frame && isLoaded && !isWaiting(*sprite)) reportMissing(frameName);
        if (!frame) continue;
        sprite->setSpriteFrame(frame);
        if (!animationLimits.noBlend) applyBlendMode(*sprite, blendMode);
    }
}

}  // namespace

void PartPicture::AsyncLoadAllPlist(Sprite& sprite) const {
    withdrawRequests(sprite);
    std::vector<std::string> newPlists;
    for (const std::string& plist : _plists) {
        if (plist.find(".plist") == plist.npos) continue;
        const auto [entry, isNew] = pendingPlists().try_emplace(plist);
        entry->second.push_back({&sprite, _frameName, _blendMode});
        if (isNew) newPlists.push_back(plist);
    }
    if (!isWaiting(sprite)) reportMissing(_frameName);
    // Those that are there already answer at once.
    for (const std::string& plist : newPlists) {
        SpriteFrameCache::getInstance()->addSpriteFramesWithFileAsync(plist, [plist] { onPlistLoaded(plist); });
    }
}

// --- Showing ---

PartPicture::PartPicture(const std::string& file, const PartDescription& part)
    : _file(file),
      _frameName(part.has(LOAD_KEEP_PATHS) ? file : file.substr(file.find_last_of('/') + 1)),
      _plists(part.plists),
      _blendMode(part.allowedBlendMode()),
      _async(part.has(LOAD_ASYNC)) {}

static void showNothing(Sprite& sprite) {
    sprite.setTexture(static_cast<Texture2D*>(nullptr));
    sprite.setTextureRect(Rect::ZERO);
}

static void showFile(Sprite& sprite, const std::string& file) {
    Texture2D* texture = TextureCache::getInstance()->addImage(file);
    if (!texture) return showNothing(sprite);
    const Size size = texture->getContentSize();
    const auto isPowerOfTwo = [](float length) { return std::has_single_bit(static_cast<unsigned>(length)); };
    if (isPowerOfTwo(size.width) && isPowerOfTwo(size.height)) {
        texture->setTexParameters({GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT});
    }
    // As a frame, so that nothing stays of how the frame before it was trimmed.
    sprite.setSpriteFrame(SpriteFrame::createWithTexture(texture, {{0, 0}, size}));
}

void PartPicture::loadAndShowOn(Sprite& sprite) const {
    SpriteFrameCache& frames = *SpriteFrameCache::getInstance();
    for (const std::string& plist : _plists) frames.addSpriteFramesWithFile(plist);
    if (SpriteFrame* frame = frames.getSpriteFrameByName(_frameName)) return sprite.setSpriteFrame(frame);
    showFile(sprite, _file);
}

void PartPicture::showOn(Sprite& sprite) const {
    if (_frameName.empty()) {
        showNothing(sprite);
    } else if (SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(_frameName)) {
        sprite.setSpriteFrame(frame);
        if (_async) withdrawRequests(sprite);
    } else if (_async) {
        showNothing(sprite);
        AsyncLoadAllPlist(sprite);
    } else {
        loadAndShowOn(sprite);
    }
    applyBlendMode(sprite, _blendMode);
}

}  // namespace engine::extension
