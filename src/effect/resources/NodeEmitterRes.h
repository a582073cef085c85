#pragma once

#include "effect/resources/CEmitterRes.h"

namespace engine {

/// An emitter whose units are nodes: models, or whole effects.
class NodeEmitterRes : public CEmitterRes {
public:
    using CEmitterRes::CEmitterRes;

    void SetSelfRotateXYZ(const ValueRange<Vec3>& angles) override;
    void loadFiles(bool async) override;
    bool IsReady() override;

    /// The effect that each unit plays; may be empty.
    std::string m_EffectPath;

private:
    bool _waitsForEffect = false;
};

}  // namespace engine
