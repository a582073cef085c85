#pragma once

#include "effect/resources/NodeEmitterRes.h"

namespace engine {

/// An emitter whose units are whole effects.
class CGfxEmitterRes : public NodeEmitterRes {
public:
    using NodeEmitterRes::NodeEmitterRes;
    std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const override;

private:
    void LoadTexture(const std::string& path, const EffectFileSettings&) override { m_EffectPath = path; }
};

}  // namespace engine
