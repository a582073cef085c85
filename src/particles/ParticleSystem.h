#pragma once

#include <functional>
#include <string>

#include "base/RefPtr.h"
#include "base/ResState.h"
#include "particles/ParticleSimulation.h"
#include "renderer/textures/Texture2D.h"
#include "scene/FinishTarget.h"
#include "scene/Node.h"

namespace engine {

class SpriteFrame;

/// A particle effect in the scene: its settings from a file, its picture, and the particles that it emits.
///
/// An effect starts when a visit finds its file read and its picture loaded. With EnableAsync both happen in the
/// background, and its script object hears "OnAsyncDone".
class ParticleSystem : public Node, public FinishTarget {
public:
    /// FREE particles stay in the world where they were born, RELATIVE ones in the parent; GROUPED ones follow.
    enum PositionType { FREE, RELATIVE, GROUPED };

    /// With `useSpriteFrame` the picture's name is first looked for among the sprite frames. Unless it is loaded in the
    /// background, a file that is missing leaves the effect as it was.
    bool initWithFile(const std::string& plist, bool useSpriteFrame = false);
    /// Settings without a file; the picture's name is a path of its own.
    bool initWithDictionary(const ValueMap& dictionary);
    int getResState() const override { return _resState; }

    const ParticleSettings& getSettings() const { return _simulation.settings; }
    /// To be changed. Gravity pulls at all particles; the rest counts for those still to be born.
    ParticleMovement& getMovement() { return _simulation.settings; }
    int getParticleCount() const { return static_cast<int>(_simulation.particles().size()); }
    bool isActive() const { return _simulation.isActive(); }
    int getTotalParticles() const { return getSettings().totalParticles; }
    bool isFull() const { return getParticleCount() >= getTotalParticles(); }
    /// Starts anew, at the rate that keeps so many alive.
    void setTotalParticles(int total);

    void stopSystem(bool clearAliveParticle) { _simulation.stop(clearAliveParticle); }
    void resumeSystem() { _simulation.resume(); }
    void resetSystem() { _simulation.restart(); }

    float getDuration() const { return getSettings().duration; }
    void setDuration(float seconds) { _simulation.settings.duration = seconds; }
    int getPositionType() const { return _positionType; }
    void setPositionType(int type) { _positionType = type; }
    /// The settings that scripts reach by number; 0 for one that doesn't exist.
    float getParticleParam(int index) const;
    void setParticleParam(int index, float value);

    Texture2D* getTexture() const { return _texture; }
    void setTexture(Texture2D* texture);
    void setDisplayFrame(SpriteFrame* frame);
    const BlendFunc& getBlendFunc() const { return getSettings().blendFunc; }
    void setBlendFunc(const BlendFunc& blend);
    bool isBlendAdditive() const { return getBlendFunc() == BlendFunc::ADDITIVE; }
    void setBlendAdditive(bool additive);
    /// Are the colours multiplied by their alpha? A new picture or blending decides that anew.
    void setOpacityModifyRGB(bool modify) override { _opacityModifyRGB = modify; }
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    void onEnter() override;
    void onExit() override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void update(float dt) override;

protected:
    ParticleSystem();
    ~ParticleSystem() override;

    /// The picture, or its part, has changed.
    virtual void updateTexCoords() {}
    /// Where particles are born, in the space they stay in.
    Vec2 emitterPosition() const;

    ParticleSimulation _simulation;
    RefPtr<Texture2D> _texture;
    RefPtr<SpriteFrame> _spriteFrame;

private:
    struct PictureSource;

    void startLoading(const std::string& plistFile);
    bool load(const ValueMap& dictionary, const std::string& folder, bool useSpriteFrame);
    bool loadSpriteFrame(const PictureSource& source);
    bool loadTexture(const PictureSource& source);
    /// Null stands for the embedded picture; false when there is none either.
    bool takeTexture(Texture2D* texture, const PictureSource& source);
    void setPicture(Texture2D* texture);
    void updateBlendFunc();
    void startWhenReady();
    /// Gives false.
    bool fail();

    std::string _plistFile;
    int _positionType = RELATIVE;
    ResState _resState = RES_LOADING;
    unsigned _loading = 0;     // Counts the loads: what comes for an earlier one is dropped.
    bool _isLoaded = false;    // The settings are there.
    bool _hasPicture = false;  // The texture is there, and filled.
    bool _opacityModifyRGB = false;
};

}  // namespace engine
