#pragma once

#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "base/Value.h"
#include "base/Vector.h"
#include "sprites/SpriteFrame.h"

namespace engine {

/// A sprite frame and how long it is shown.
class AnimationFrame : public Ref {
public:
    static AnimationFrame* create(SpriteFrame* frame, float delayUnits, const ValueMap& userInfo = {});
    AnimationFrame(SpriteFrame* frame, float delayUnits, ValueMap userInfo)
        : _spriteFrame(frame), _delayUnits(delayUnits), _userInfo(std::move(userInfo)) {}
    AnimationFrame* clone() const;

    SpriteFrame* getSpriteFrame() const { return _spriteFrame; }
    void setSpriteFrame(SpriteFrame* frame) { _spriteFrame = frame; }
    float getDelayUnits() const { return _delayUnits; }
    void setDelayUnits(float units) { _delayUnits = units; }
    /// Handed on when the frame is shown.
    const ValueMap& getUserInfo() const { return _userInfo; }
    void setUserInfo(const ValueMap& userInfo) { _userInfo = userInfo; }

private:
    RefPtr<SpriteFrame> _spriteFrame;
    float _delayUnits;
    ValueMap _userInfo;
};

/// Sprite frames that follow one another. The action Animate plays it.
class Animation : public Ref {
public:
    /// Empty; is played once.
    static Animation* create() { return create({}, 0, 1); }
    static Animation* create(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned loops = 1);
    /// Each frame takes one unit.
    static Animation* createWithSpriteFrames(const std::vector<SpriteFrame*>& frames, float delay = 0,
                                             unsigned loops = 1);
    /// Shares the frames.
    Animation* clone() const;

    void addSpriteFrame(SpriteFrame* frame);
    /// The whole picture. Nothing is added when it can't be loaded.
    void addSpriteFrameWithFile(const std::string& file);
    void addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect);

    const Vector<AnimationFrame*>& getFrames() const { return _frames; }
    void setFrames(Vector<AnimationFrame*> frames);
    float getTotalDelayUnits() const { return _totalDelayUnits; }
    /// In seconds.
    float getDelayPerUnit() const { return _delayPerUnit; }
    void setDelayPerUnit(float seconds) { _delayPerUnit = seconds; }
    float getDuration() const { return _totalDelayUnits * _delayPerUnit; }
    /// Does the sprite get its former frame back at the end?
    bool getRestoreOriginalFrame() const { return _restoreOriginalFrame; }
    void setRestoreOriginalFrame(bool restore) { _restoreOriginalFrame = restore; }
    /// 0: it isn't played.
    unsigned getLoops() const { return _loops; }
    void setLoops(unsigned loops) { _loops = loops; }

private:
    void addFrame(AnimationFrame* frame);

    Vector<AnimationFrame*> _frames;
    float _totalDelayUnits = 0;
    float _delayPerUnit = 0;
    unsigned _loops = 1;
    bool _restoreOriginalFrame = false;
};

}  // namespace engine
