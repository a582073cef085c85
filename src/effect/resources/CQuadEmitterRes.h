#pragma once

#include <array>
#include <optional>

#include "effect/resources/CEmitterRes.h"

namespace engine {

/// An emitter whose units are textured quads.
class CQuadEmitterRes : public CEmitterRes {
public:
    CQuadEmitterRes(const CEffectRes& owner, int type, QuadKind kind);

    /// The shape of a quad that has one: its sides run from the third corner to the fourth and to the first.
    void SetArea(const std::array<Vec3, 4>& corners);
    void SetSelfRotate(int mode, const ValueRange<float>& angle) override;
    /// The first axis that isn't y counts.
    void SetRotateAxis(const Vec3& axis) override;
    std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const override;

    /// Do units take their shape from the corners, or from the size?
    bool usesArea() const { return m_QuadKind == QuadKind::FIXED || m_QuadKind == QuadKind::ALONG_MOTION; }
    /// Width in x and height in z.
    Vec3 getSize() const;

    std::optional<Vec3> m_RotateAxis;

private:
    void OnLoaded() override;

    Mat4 m_AreaTransform;
    int m_SelfRotateMode = -1;  // none
    ValueRange<float> m_SelfRotate;
};

}  // namespace engine
