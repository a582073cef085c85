#include "sprites/animated/AdvanceSprite.h"

#include <algorithm>
#include <cmath>

#include "base/autoreleased.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "sprites/GifFrameArray.h"
#include "sprites/SpriteFrameCache.h"
#include "sprites/animated/AdvanceSpriteCache.h"
#include "sprites/animated/AnimationBundle.h"

namespace engine::extension {

// --- Creation ---

AdvanceSprite* AdvanceSprite::create() {
    return autoreleased(new AdvanceSprite, &AdvanceSprite::init);
}
AdvanceSprite* AdvanceSprite::createWithPlistFile(const std::string& name, const std::string& plist) {
    AdvanceSprite* sprite = create();
    return sprite->initWithPlistFile(name, plist) ? sprite : nullptr;
}
AdvanceSprite* AdvanceSprite::createWithGif(const std::string& name, const std::string& file) {
    AdvanceSprite* sprite = create();
    return sprite->initWithGif(name, file) && sprite->setCurAnimation(name) ? sprite : nullptr;
}
AdvanceSprite* AdvanceSprite::createWithAnimConfig(const std::string& file) {
    AdvanceSprite* sprite = create();
    return sprite->initWithAnimConfig(file) ? sprite : nullptr;
}
AdvanceSprite* AdvanceSprite::createWithFrames(const std::string& name, const Vector<SpriteFrame*>& frames) {
    AdvanceSprite* sprite = create();
    sprite->addAnimationWithFrames(name, frames);
    return sprite->setCurAnimation(name) ? sprite : nullptr;
}

void AdvanceSprite::destroy() {
    // A callback may hold the sprite's own script object.
    stopAnimation();
    _endCallback = _keyFrameCallback = {};
    ShaderSprite::destroy();
}

// --- Adding animations ---

void AdvanceSprite::addAnimationWithFrames(const std::string& name, const Vector<SpriteFrame*>& frames) {
    if (frames.empty() || findAnimation(name)) return;
    auto animation = std::make_shared<AdvanceSpriteAnimation>();
    for (SpriteFrame* frame : frames) animation->addFrame({frame});
    _animations[name] = std::move(animation);
}

static std::set<std::string> frameNamesOf(const ValueMap& sheet) {
    const auto frames = sheet.find("frames");
    if (frames == sheet.end() || frames->second.getType() != Value::Type::MAP) return {};
    std::set<std::string> names;
    for (const auto& [name, frame] : frames->second.asValueMap()) names.insert(name);
    return names;
}

void AdvanceSprite::addAnimationWithPlist(const std::string& name, const std::string& plist,
                                          const std::string& textureFile) {
    if (findAnimation(name)) return;
    const std::set<std::string> names = frameNamesOf(FileUtils::getInstance()->getValueMapFromFile(plist));
    if (names.empty()) return;
    SpriteFrameCache* cache = SpriteFrameCache::getInstance();
    textureFile.empty() ? cache->addSpriteFramesWithFile(plist) : cache->addSpriteFramesWithFile(plist, textureFile);
    Vector<SpriteFrame*> frames;
    for (const std::string& frameName : names) {
        if (SpriteFrame* frame = cache->getSpriteFrameByName(frameName)) frames.pushBack(frame);
    }
    addAnimationWithFrames(name, frames);
}

bool AdvanceSprite::initWithPlistFile(const std::string& name, const std::string& plist) {
    addAnimationWithPlist(name, plist);
    setCurAnimation(name);
    return findAnimation(name);
}

bool AdvanceSprite::initWithGif(const std::string& name, const std::string& file) {
    const auto gif = GifFrameArray::create(FileUtils::getInstance()->fullPathForFilename(file));
    if (!gif || gif->getFrames().empty()) return false;
    _animations.erase(name);
    addAnimationWithFrames(name, gif->getFrames());
    return true;
}

bool AdvanceSprite::initWithAnimConfig(const std::string& file) {
    return isAsyncEnabled() ? initWithAnimConfigAsync(file) : loadAnimConfig(file, false);
}

bool AdvanceSprite::loadAnimConfig(const std::string& file, bool asyncTexture) {
    const AdvanceSpriteCache::Config config = AdvanceSpriteCache::getInstance()->addAdvanceSpriteConfig(file);
    if (!config) {
        log("[asic error]0 %s", file.c_str());
        return false;
    }
    if (!config->plistPath.empty()) {
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(config->plistPath, asyncTexture);
    }
    addAnimationsFromBundle(*config, file);
    return true;
}

bool AdvanceSprite::initWithAnimConfigAsync(const std::string& file) {
    const auto takeOver = [this, kept = RefPtr<Node>(this), file](const AdvanceSpriteCache::Config& config) {
        if (!config) return logError("AdvanceSprite::initWithAnimConfigAsync Failed! :%s", file.c_str());
        if (isDestroyed()) return;
        addAnimationsFromBundle(*config, file);
        applyPendingAnimation();
    };
    AdvanceSpriteCache::getInstance()->preloadAsync(file, takeOver);
    return true;
}

void AdvanceSprite::addAnimationsFromBundle(const AdvanceSpriteConfig& config, const std::string& file) {
    const auto bundle = AdvanceSpriteCache::getInstance()->getAnimationBundle(config, file);
    if (!_bundles.insert(bundle).second) return;
    for (const auto& [name, animation] : bundle->animations) _animations[name] = {bundle, &animation};
}

void AdvanceSprite::clearAnimations() {
    stopAnimation();
    _range = {};
    _endCallback = _keyFrameCallback = {};
    _current = nullptr;
    _currentName.clear();
    _animations.clear();
    _bundles.clear();
    _frameOffset = {};
    _isFrameVisible = true;
    init();
}

int AdvanceSprite::getFramesPerSecondByName(const std::string& name) const {
    if (name.empty()) return _current ? _current->framesPerSecond : -1;
    const auto found = _animations.find(name);
    return found == _animations.end() ? -1 : found->second->framesPerSecond;
}

// --- The current animation ---

bool AdvanceSprite::setCurAnimation(const std::string& name) {
    const auto found = _animations.find(name);
    _current = found == _animations.end() ? nullptr : found->second;
    _currentName = name;
    if (!_current) {
        if (!isAsyncEnabled()) log("AdvanceSprite: setCurAnimation Animation(%s) hasnot exist!", name.c_str());
        return isAsyncEnabled();
    }
    if (const AdvanceSpriteFrame* first = getFrame(0)) {
        setFlippedX(_current->flipX);
        setFlippedY(_current->flipY);
        display(*first);
    }
    return true;
}

void AdvanceSprite::applyPendingAnimation() {
    if (_current || !findAnimation(_currentName)) return;
    setCurAnimation(_currentName);
    if (_playing) return beginPlayback();
    _range.fitInto(getCurAnimFrameAmount());
    if (_range.current != 0) showFrame(_range.current);
}

int AdvanceSprite::getCurFrameIndex() const {
    return _range.current == -1 ? std::max(getCurAnimFrameAmount() - 1, 0) : _range.current;
}

void AdvanceSprite::setFrameIndex(int index) {
    _range.current = !_current && isAsyncEnabled() ? index : _range.clamp(index);
    _elapsed = 0;
    _countedFrames = 0;
    showFrame(_range.current);
}

bool AdvanceSprite::showFrame(int index, bool keyFramesOnly) {
    const AdvanceSpriteFrame* frame = getFrame(index);
    if (!frame || (keyFramesOnly && !frame->isKeyFrame)) return true;
    display(*frame);
    if (!frame->isKeyFrame || !_keyFrameCallback.isAlive()) return true;

    bool goesOn = false;
    ScriptCallback(_keyFrameCallback).call(goesOn, "(s)", frame->description.c_str());
    return goesOn;
}

void AdvanceSprite::display(const AdvanceSpriteFrame& frame) {
    if (frame.offset != _frameOffset || frame.isVisible != _isFrameVisible) _transformUpdated = true;
    _frameOffset = frame.offset;
    _isFrameVisible = frame.isVisible;
    if (!frame.isVisible) return;
    setSpriteFrame(frame.spriteFrame);
    if (_overrideTexture) setTexture(_overrideTexture);
}

void AdvanceSprite::setOverrideTexture(Texture2D* texture) {
    _overrideTexture = texture;
    if (texture) setTexture(texture);
}

// --- Playing ---

void AdvanceSprite::startAnimation(int start, int end, int loopTimes, ScriptCallback whenDone, int framesPerSecond,
                                   bool pingPong, bool removeOnEnd) {
    stopAnimation();
    _playing = true;
    _removeOnEnd = removeOnEnd;
    _endCallback = std::move(whenDone);
    if (framesPerSecond != keepRate) setFramesPerSecond(framesPerSecond);
    _range = {};
    _range.start = _range.current = std::max(start, 0);
    _range.end = end;
    _range.loopTimes = loopTimes;
    _range.pingPong = pingPong;
    if (_current) beginPlayback();
}

void AdvanceSprite::playAnimation(const std::string& name, int loopTimes, ScriptCallback whenDone, bool removeOnEnd) {
    setCurAnimation(name);
    const int rateWithout = isAsyncEnabled() ? keepRate : AdvanceSpriteAnimation::defaultFramesPerSecond;
    startAnimation(0, -1, loopTimes, std::move(whenDone), _current ? _current->framesPerSecond : rateWithout, false,
                   removeOnEnd);
}

void AdvanceSprite::beginPlayback() {
    if (_frameDelay == 0) setFramesPerSecond(_current->framesPerSecond);
    _range.fitInto(getCurAnimFrameAmount());
    _elapsed = 0;
    _countedFrames = 0;
    scheduleUpdate();
    showFrame(_range.current);
}

void AdvanceSprite::stopAnimation() {
    ++_playbackNumber;
    if (std::exchange(_playing, false)) unscheduleUpdate();
}

void AdvanceSprite::setTimeScale(float scale) {
    if (scale > 0 && std::abs(scale - _timeScale) > 0.00001f) _timeScale = scale;
}

void AdvanceSprite::update(float dt) {
    if (!(_frameDelay > 0)) return;
    if (_frameCountMode) {
        if (static_cast<float>(++_countedFrames) < std::trunc(static_cast<float>(_renderFps) * _frameDelay)) return;
        _countedFrames = 0;
        stepFrame(false);
        return;
    }
    _elapsed += dt * _timeScale;
    if (_elapsed < _frameDelay) return;
    // What can't be caught up with is given up.
    constexpr float mostSteps = 1000;
    _elapsed = std::fmin(_elapsed, _frameDelay * (mostSteps + 0.5f));
    do {
        _elapsed -= _frameDelay;
    } while (stepFrame(_elapsed >= _frameDelay) && _elapsed >= _frameDelay);
}

bool AdvanceSprite::stepFrame(bool keyFramesOnly) {
    // While its animation is on the way, the playback waits.
    if (!_current && isAsyncEnabled()) return false;
    const RefPtr<Node> kept = this;
    const unsigned playback = _playbackNumber;
    const bool goesOn = !_range.step() || showFrame(_range.current, keyFramesOnly);
    if (playback != _playbackNumber) return false;
    // The rest is left to the next step, unless that would meet the same key frame again, and so for ever.
    if (!goesOn && _range.isMoving()) return false;
    const FrameRange::Progress progress = _range.finishStep();
    if (progress == FrameRange::Progress::ENDS) finishPlayback();
    return goesOn && progress == FrameRange::Progress::GOES_ON;
}

void AdvanceSprite::finishPlayback() {
    stopAnimation();
    // It comes to rest on its last frame, also when it skipped that to catch up.
    if (const AdvanceSpriteFrame* frame = getFrame(_range.current)) display(*frame);
    const Node* parent = _parent;
    bool mayRemove = !_endCallback.isAlive();
    ScriptCallback(_endCallback).call(mayRemove, "()");
    if (mayRemove && _removeOnEnd && !_playing && _parent == parent) removeFromParentAndCleanup(true);
}

// --- Drawing ---

void AdvanceSprite::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!_isFrameVisible) return;
    if (_frameOffset.x == 0 && _frameOffset.y == 0) return ShaderSprite::draw(renderer, transform, flags);
    // Not in the quad, which flips would mirror and a frame's mesh would replace.
    Mat4 moved = transform;
    for (int row = 0; row < 3; ++row) {
        moved.m[12 + row] += transform.m[row] * _frameOffset.x + transform.m[4 + row] * _frameOffset.y;
    }
    ShaderSprite::draw(renderer, moved, flags);
}

}  // namespace engine::extension
