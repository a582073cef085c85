#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>

#include "base/Vector.h"
#include "script/ScriptCallback.h"
#include "sprites/animated/AdvanceSpriteAnimation.h"
#include "sprites/animated/FrameRange.h"
#include "sprites/effects/ShaderSprite.h"

namespace engine::extension {

struct AdvanceSpriteConfig;
struct AnimationBundle;

/// A shader sprite that plays named frame animations: from an animation file, a sprite sheet or a GIF.
///
/// A sprite that loads in the background ("EnableAsync") takes names that it doesn't know yet, and plays when they
/// come. Callbacks may stop, restart or destroy their sprite.
class AdvanceSprite : public ShaderSprite {
public:
    /// For a rate: the one that was set last, or else the animation's own.
    static constexpr int keepRate = -1;
    using Animations = std::map<std::string, std::shared_ptr<const AdvanceSpriteAnimation>>;

    static AdvanceSprite* create();
    static AdvanceSprite* createWithPlistFile(const std::string& name, const std::string& plist);
    static AdvanceSprite* createWithGif(const std::string& name, const std::string& file);
    static AdvanceSprite* createWithAnimConfig(const std::string& file);
    static AdvanceSprite* createWithFrames(const std::string& name, const Vector<SpriteFrame*>& frames);

    // --- Adding animations ---
    /// All frames of a sheet in the order of their names, as the current animation.
    bool initWithPlistFile(const std::string& name, const std::string& plist);
    bool initWithGif(const std::string& name, const std::string& file);
    /// In the background when the sprite loads so.
    bool initWithAnimConfig(const std::string& file);
    bool initWithAnimConfigAsync(const std::string& file);
    /// Reads the file and its sheet's list now.
    bool loadAnimConfig(const std::string& file, bool asyncTexture);
    // A name that the sprite has already keeps its animation.
    void addAnimationWithFrames(const std::string& name, const Vector<SpriteFrame*>& frames);
    /// Without a texture file the sheet names its own.
    void addAnimationWithPlist(const std::string& name, const std::string& plist, const std::string& textureFile = {});
    /// Leaves an empty sprite.
    void clearAnimations();

    // --- What it has ---
    const Animations& getAnimations() const { return _animations; }
    bool findAnimation(const std::string& name) const { return _animations.contains(name); }
    std::string getFirstAnimationName() const { return _animations.empty() ? "" : _animations.begin()->first; }
    /// Of the current animation for an empty name; -1 when there is no such animation.
    int getFramesPerSecondByName(const std::string& name) const;

    // --- The current animation ---
    /// Shows its first frame. A playback goes on where it is.
    bool setCurAnimation(const std::string& name);
    int getCurAnimFrameAmount() const { return _current ? _current->getFrameCount() : 0; }
    const AdvanceSpriteFrame* getFrame(int index) const { return _current ? _current->getFrame(index) : nullptr; }
    int getCurFrameIndex() const;
    /// Within the range of the last playback.
    void setFrameIndex(int index);
    const Vec2& getCurFrameOffset() const { return _frameOffset; }

    // --- Playing. `removeOnEnd` holds when there is no callback, or when it answers true ---
    /// An end outside the animation is its last frame; negative loop times never end.
    void startAnimation(int start, int end, int loopTimes, ScriptCallback whenDone, int framesPerSecond, bool pingPong,
                        bool removeOnEnd);
    /// All of it, at its own rate.
    void playAnimation(const std::string& name, int loopTimes, ScriptCallback whenDone = {}, bool removeOnEnd = false);
    void stopAnimation();
    bool isPlaying() const { return _playing; }
    /// Gets the frame's description. Unless it answers true, the sprite takes no further step in that update.
    void setKeyFrameCallback(ScriptCallback callback) { _keyFrameCallback = std::move(callback); }

    // --- Speed. At a rate of 0 or less it stands still ---
    void setFramesPerSecond(int rate) { setFrameDelay(rate > 0 ? 1.0f / static_cast<float>(rate) : -1); }
    void setFrameDelay(float seconds) { _frameDelay = seconds; }
    /// Only more than 0 counts.
    void setTimeScale(float scale);
    float getTimeScale() const { return _timeScale; }
    /// Counts the game's frames in place of time, as if they came at the render rate.
    void setFrameCountMode(bool counts) { _frameCountMode = counts; }
    void setRenderFps(int rate) { _renderFps = rate; }

    /// Shown in place of the frames' own texture, with their rectangles.
    void setOverrideTexture(Texture2D* texture);

    void update(float dt) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;
    void destroy() override;

protected:
    AdvanceSprite() = default;

private:
    void addAnimationsFromBundle(const AdvanceSpriteConfig& config, const std::string& file);
    void applyPendingAnimation();
    void beginPlayback();
    void finishPlayback();
    // These answer whether the update may take another step.
    bool stepFrame(bool keyFramesOnly);
    bool showFrame(int index, bool keyFramesOnly = false);
    void display(const AdvanceSpriteFrame& frame);

    // What every update and draw reads.
    float _elapsed = 0;     // Seconds not yet spent on steps.
    float _frameDelay = 0;  // Seconds for a step; 0 until a rate is set.
    float _timeScale = 1;
    bool _frameCountMode = false;
    bool _isFrameVisible = true;
    Vec2 _frameOffset;

    FrameRange _range;
    bool _playing = false;
    bool _removeOnEnd = false;
    unsigned _playbackNumber = 0;  // Changes with every stop, so that a step notices what its callback has done.
    int _renderFps = 60;
    int _countedFrames = 0;
    ScriptCallback _endCallback;
    ScriptCallback _keyFrameCallback;

    std::shared_ptr<const AdvanceSpriteAnimation> _current;
    std::string _currentName;
    Animations _animations;
    std::set<std::shared_ptr<const AnimationBundle>> _bundles;
    RefPtr<Texture2D> _overrideTexture;
};

}  // namespace engine::extension
