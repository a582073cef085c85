#pragma once

#include <optional>

#include "effect/models/CModReader.h"
#include "effect/resources/NodeEmitterRes.h"

namespace engine {

/// An emitter whose units are models: those of a ".mod" file, or copies of the model that the effect hangs under.
class CModelEmitterRes : public NodeEmitterRes {
public:
    using NodeEmitterRes::NodeEmitterRes;

    void SetSelfRotate(int mode, const ValueRange<float>& angle) override;
    void loadFiles(bool async) override;
    bool IsReady() override;
    std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const override;

    /// Null when it is missing or damaged, and for copies.
    CModReader* getDescription() const { return _description; }

    bool m_CastShadow = false;

    // --- Copies. Times are seconds ---
    bool m_CopyParent = false;
    /// They keep in step with the parent's animation.
    bool m_FollowParent = false;
    /// They keep their pose, or play as the next two say.
    bool m_OwnAnimation = false;
    std::optional<float> m_AnimationStart;
    std::optional<float> m_Hold;

private:
    void LoadTexture(const std::string& path, const EffectFileSettings&) override { _descriptionPath = path; }

    std::string _descriptionPath;
    RefPtr<CModReader> _description;
    bool _waitsForDescription = false;
};

}  // namespace engine
