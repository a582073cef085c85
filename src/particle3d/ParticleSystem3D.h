#pragma once

#include "particle3d/PSTechnique.h"
#include "scene/DepthSortedNode.h"

namespace engine {

/// A node that shows the particles of a technique. What it is told, it tells the systems among its children.
///
/// Time passes in the visit: what no camera comes to stands still.
class ParticleSystem3D : public DepthSortedNode {
public:
    enum class State { STOP, RUNNING, PAUSE };

    static ParticleSystem3D* create();

    PSTechnique& getTechnique() { return _technique; }
    const PSTechnique& getTechnique() const { return _technique; }
    /// Of the children.
    std::vector<PSTechnique*> getTechniques() const;

    // --- Running ---
    /// From the beginning, also when it runs.
    void startParticleSystem();
    /// The particles that are there live out their lives.
    void stopParticleSystem();
    void pauseParticleSystem();
    void resumeParticleSystem();
    State getState() const { return _state; }
    void setPlaySpeed(float speed);
    /// Disabled ones stand still and aren't drawn.
    void setEnabled(bool enabled);
    bool isEnabled() const { return _technique.enabled; }
    /// Without those of the children.
    int getAliveParticleCount() const { return _technique.getAliveParticleCount(); }

    // --- Steering. An empty name means every emitter ---
    /// "colour", "position", or the "end" of a line emitter.
    void setEmitterParam(const std::string& emitterName, const std::string& paramName, const Vec4& value);
    /// Does such an emitter start again by itself?
    bool isRepeat(const std::string& emitterName) const;

    // --- Drawing ---
    void setPriorDraw(bool prior);
    /// Nothing is drawn while all particles are out of view.
    void enableCheckAABBVisible(bool check);
    // PSDrawing's flags.
    void addPostEffectFlag(uint16_t flags);
    void removePostEffectFlag(uint16_t flags);

    // --- Node ---
    void onEnter() override;
    void update(float dt) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;
    void setGlobalZOrder(float z) override;
    void setCameraMask(unsigned short mask, bool applyChildren = true) override;

protected:
    ParticleSystem3D() = default;
    void updateColor() override;
    bool prepareDraw(Renderer& renderer, uint32_t& flags, bool onCamera) override;
    uint32_t sortKeyFor(uint32_t depth, uint32_t flags) const override;

    /// Over this one and the systems below it.
    template <typename Function>
    void forEachSystem(Function function) {
        function(*this);
        forEachChildSystem([&](ParticleSystem3D& child) { child.forEachSystem(function); });
    }
    /// Any system for which the function answers true.
    template <typename Function>
    bool anySystem(Function function) const {
        bool any = function(*this);
        forEachChildSystem([&](const ParticleSystem3D& child) { any = any || child.anySystem(function); });
        return any;
    }

private:
    template <typename Function>
    void forEachChildSystem(Function function) const {
        for (Node* child : _children) {
            if (auto* system = dynamic_cast<ParticleSystem3D*>(child)) function(*system);
        }
    }

    PSTechnique _technique{*this};
    State _state = State::STOP;
    float _playSpeed = 1;
    /// The time that the next visit is to simulate.
    std::optional<float> _pendingDelta;
    uint16_t _renderFlags = 0;
    bool _checkAABBVisible = true;
};

}  // namespace engine
