#pragma once

#include <unordered_set>
#include <vector>

#include "base/Ref.h"
#include "math/Size.h"
#include "math/Vec4.h"
#include "model/lights/Ground.h"

namespace engine {

class DirectionLight;
class DirectionalShadow;
class Mesh;
class Node;

/// Shadows and fog over the whole scene: their settings, and who takes part. Lights, casters and receivers sign off
/// before they end.
class GlobalEffectManager : public Ref {
public:
    enum ShadowType { SHADOW_MAP, SHADOW_MAP_PCF, PLANAR };
    struct Fog {
        Vec3 color;
        int equation = 0;  // Linear, exponential, or exponential of the square.
        float start = 1000;
        float end = 4000;
        float density = 0.03f;
    };

    /// A new game gets a new one.
    static GlobalEffectManager* getInstance();

    // --- Settings ---
    /// An unknown one is SHADOW_MAP.
    void setShadowType(int type);
    ShadowType getShadowType() const { return _shadowType; }
    /// For the shadow maps that are made from now on.
    void setShadowTextureSize(const Size& size) { _shadowTextureSize = size; }
    void setShadowColor(const Vec4& color) { _shadowColor = color; }
    const Vec4& getShadowColor() const { return _shadowColor; }
    /// Shadow maps are made for the view of the first camera that shares a bit with it.
    void setShadowTargetCameraFlag(unsigned short flag);
    /// The share of their distance over which shadows fade out.
    void setShadowFadeFactor(float factor) { _shadowFadeFactor = factor; }
    float getShadowFadeFactor() const { return _shadowFadeFactor; }
    void setShadowGroundHeight(float height) { _ground.height = height; }
    /// The ground lies across the axis that is nearest to it.
    void setShadowGroundDir(const Vec3& direction);
    const Ground& getGround() const { return _ground; }
    /// At least 512.
    void setShadowMinimunDrawDistance(float distance);
    float getShadowDrawDistance() const { return _drawDistance; }
    void setFogParams(const Fog& fog) { _fog = fog; }
    const Fog& getFog() const { return _fog; }

    // --- Who takes part. Each is listed once ---
    void addShadowLight(DirectionLight* light);
    void removeShadowLight(DirectionLight* light);
    void addShadowCaster(const Node* caster);
    void removeShadowCaster(const Node* caster);
    void addShadowReceiver(const Mesh* receiver);
    void removeShadowReceiver(const Mesh* receiver);
    bool hasShadowReceivers() const { return !_receivers.empty(); }
    void clearShadowObjects();

    /// The map of the first light whose flag shares a bit with the mask; null while there is none that is drawn.
    DirectionalShadow* getShadowTexture(uint32_t lightMask) const;
    /// Null while there are no planar shadows.
    const DirectionLight* getPlanarLight() const;

private:
    GlobalEffectManager() = default;
    void updateShadowMaps();
    void checkShadowActive();

    ShadowType _shadowType = SHADOW_MAP;
    Size _shadowTextureSize{1024, 1024};
    Vec4 _shadowColor{0.5f, 0.5f, 0.5f, 1};
    float _shadowFadeFactor = 0;
    float _drawDistance = 1200;
    Ground _ground;
    Fog _fog;

    std::vector<DirectionLight*> _lights;
    std::unordered_set<const Node*> _casters;
    std::unordered_set<const Mesh*> _receivers;
};

}  // namespace engine
