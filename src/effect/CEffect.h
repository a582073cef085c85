#pragma once

#include <memory>
#include <string>
#include <vector>

#include "effect/drawing/EmitterRenderer.h"
#include "effect/resources/CEffectRes.h"

namespace engine {

class Camera;
class CEmitter;
class Effect3D;
class Sprite3D;

/// An effect file as one node plays it: the shared resource, the emitters made from it, and their commands.
class CEffect {
public:
    struct Line {
        Vec3 start;
        Vec3 end;
    };

    explicit CEffect(Effect3D& node);
    ~CEffect();

    // --- Loading ---
    /// Takes down what played before. With `disableIndependent` the emitters whose units stay behind are left out.
    bool Load(const std::string& path, bool async, bool reversed, bool disableIndependent);
    /// Makes the emitters if the resource has become ready. True when the state has changed.
    bool poll();
    void clear();
    /// LOADING also while there is no resource.
    CEffectRes::State getState() const { return m_State; }
    bool isReady() const { return m_State == CEffectRes::READY; }
    /// May be null.
    CEffectRes* getResource() const { return m_Res; }
    bool isReversed() const { return m_Res && m_Res->isReversed(); }
    bool isIndependentDisabled() const { return m_DisableIndependent; }

    // --- Nesting ---
    /// This effect is a unit of the other one.
    void setOuter(const CEffect& outer);
    /// For good. What such an effect took of the allowance is free at once, while its node lives until the frame ends.
    void leaveOuter();
    /// May a unit play this file? Not one that plays here or further out already, which would never end, and none when
    /// too much plays inside the outermost effect. The log tells, once.
    bool mayNest(const std::string& path) const;

    // --- Playing ---
    /// Nothing moves before the effect has been given its place.
    void update(bool generate, float dt);
    bool isFinished() const;
    /// Takes the emitters down; enable() makes new ones, which play from the start.
    void disable();
    void enable();
    /// All but those whose units stay behind and die by themselves.
    void stopEmitters();
    bool isEmpty() const { return getLiveUnitCount() == 0; }
    size_t getLiveUnitCount() const;
    size_t getUnitCapacity() const;
    const std::vector<std::unique_ptr<CEmitter>>& getEmitters() const { return m_Emitter; }

    // --- In the world ---
    /// With a camera the units are made ready to be drawn.
    void setTransform(const Mat4& world, const Camera* camera);
    const Mat4& getWorldTransform() const { return m_WorldMat; }
    /// The world transform in the frame that the file was loaded for.
    const Mat4& getTransform() const { return isReversed() ? m_ReversedMat : m_WorldMat; }
    /// Around all that is drawn, as of the last setTransform.
    const AABB& getAABB() const { return m_AABB; }
    /// In the world. Ignored without a resource.
    void setLine(const Line& line);
    const Line& getLine() const { return m_Line; }

    // --- The model that the node hangs under ---
    /// Null when the parent is none.
    Sprite3D* getParentSprite() const;
    /// That model, while its overlay is this effect's.
    Sprite3D* getOverlayTarget() const { return _holdsOverlay ? getParentSprite() : nullptr; }
    /// Takes the overlay from a sibling that has it. False when that one's sort layer is lower.
    bool claimOverlay();
    /// Takes the overlay off the model, and offers it to the sibling of the lowest sort layer.
    void handOverOverlay();

    // --- Drawing ---
    uint16_t getRenderFlags() const { return _renderFlags; }
    void setRenderFlags(uint16_t flags);
    const EmitterRenderer& getRenderer() const { return _renderer; }
    Effect3D& getNode() const { return _node; }

private:
    /// What the outermost effect shares with all that play inside it: files that play several of the next multiply.
    struct Family {
        /// For how many units there is room in the nested ones.
        size_t nestedCapacity = 0;
        bool hasReported = false;
    };

    bool isNested() const { return !_outerFiles.empty(); }
    /// The file of that name if it is this effect's own, or that of an effect which it is a part of; else null.
    CEffectRes* findPlayingAbove(const std::string& path) const;
    void Create();
    void destroyEmitters();
    void updateAABB();
    std::vector<CEffect*> getOverlaySiblings() const;

    Effect3D& _node;
    RefPtr<CEffectRes> m_Res;
    std::vector<RefPtr<CEffectRes>> _outerFiles;
    std::shared_ptr<Family> _family = std::make_shared<Family>();
    std::vector<std::unique_ptr<CEmitter>> m_Emitter;
    EmitterRenderer _renderer;
    Mat4 m_WorldMat;
    Mat4 m_ReversedMat;
    AABB m_AABB;
    Line m_Line;
    AABB _lineBox;
    CEffectRes::State m_State = CEffectRes::LOADING;
    uint16_t _renderFlags = 0;
    bool m_Disabled = false;
    bool m_DisableIndependent = false;
    bool m_TransformSet = false;
    bool _holdsOverlay = false;
};

}  // namespace engine
