#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "math/BlendFunc.h"
#include "particle3d/Particle3D.h"
#include "particle3d/ParticlePool.h"
#include "scene/DepthSortedNode.h"
#include "scene/FinishTarget.h"

namespace engine {

class Particle3DAffector;
class Particle3DEmitter;
class Particle3DRender;

/// A node with particles in space: an emitter, affectors and a renderer work on a pool of records. What is set here
/// reaches the renderer and the systems among the children.
class ParticleSystem3D : public DepthSortedNode, public FinishTarget {
public:
    enum class State { STOP, RUNNING, PAUSE };
    static constexpr uint32_t mostParticles = 65536;

    static ParticleSystem3D* create();

    // --- Running ---
    virtual void startParticleSystem();
    virtual void stopParticleSystem();
    virtual void pauseParticleSystem();
    virtual void resumeParticleSystem();
    State getState() const { return _state; }
    /// One step of the simulation.
    virtual void forceUpdate(float /*dt*/) {}
    virtual int getAliveParticleCount() const { return 0; }

    // --- Parts ---
    void setEmitter(std::unique_ptr<Particle3DEmitter> emitter);
    void setRender(std::unique_ptr<Particle3DRender> render);
    Particle3DRender* getRender() const { return _render.get(); }
    /// Null is ignored.
    void addAffector(std::unique_ptr<Particle3DAffector> affector);
    Particle3DAffector* getAffector(size_t index) const { return _affectors[index].get(); }
    void removeAffector(size_t index);
    void removeAllAffector();
    ParticlePool<Particle3D>& getParticlePool() { return _particlePool; }

    // --- Settings ---
    uint32_t getParticleQuota() const { return _particleQuota; }
    void setParticleQuota(uint32_t quota) { _particleQuota = std::min(quota, mostParticles); }
    const BlendFunc& getBlendFunc() const { return _blendFunc; }
    void setBlendFunc(const BlendFunc& blendFunc);
    /// The particles move along with the node.
    bool isKeepLocal() const { return _keepLocal; }
    void setKeepLocal(bool keepLocal) { _keepLocal = keepLocal; }
    bool isEnabled() const { return _enabled; }
    void setEnabled(bool enabled);
    void setPriorDraw(bool prior);
    /// Pictures are loaded as sprites load theirs, their colours multiplied by their alpha.
    bool isUseOldTexture() const { return _useOldTexture; }
    void setUseOldTexture(bool use) { _useOldTexture = use; }

    // --- Node ---
    void update(float dt) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;
    void setGlobalZOrder(float z) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;
    void setCameraDepthKey(uint32_t key, bool recursive) override;
    void setOpacityModifyRGB(bool modify) override { _opacityModifyRGB = modify; }
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

protected:
    ParticleSystem3D();
    ~ParticleSystem3D() override;

    /// Over those children that are of the class.
    template <typename System, typename Function>
    void forEachChild(Function function) const {
        for (Node* child : _children) {
            if (auto* system = dynamic_cast<System*>(child)) function(*system);
        }
    }

    State _state = State::STOP;
    std::vector<std::unique_ptr<Particle3DAffector>> _affectors;
    std::unique_ptr<Particle3DRender> _render;
    /// The time that the next visit is to simulate.
    std::optional<float> _pendingDelta;

    bool prepareDraw(Renderer& renderer, uint32_t& flags, bool onCamera) override;
    uint32_t sortKeyFor(uint32_t depth, uint32_t flags) const override;

private:
    std::unique_ptr<Particle3DEmitter> _emitter;
    ParticlePool<Particle3D> _particlePool;
    uint32_t _particleQuota = 0;
    BlendFunc _blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    bool _keepLocal = false;
    bool _enabled = true;
    bool _opacityModifyRGB = false;
    bool _useOldTexture = false;
};

}  // namespace engine
