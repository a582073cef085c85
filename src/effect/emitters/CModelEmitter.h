#pragma once

#include "effect/emitters/NodeEmitter.h"
#include "effect/resources/CModelEmitterRes.h"
#include "model/Sprite3D.h"

namespace engine {

/// Each unit is a model. The models run, but are nobody's children: the emitter's command visits them.
class CModelEmitter : public NodeEmitter {
public:
    CModelEmitter(CEffect& owner, const CModelEmitterRes& resource);

    std::shared_ptr<EffectCommand> createCommand() const override;
    void onRenderFlagsChanged() override;
    /// Null for a unit that stays empty.
    Sprite3D* getModel(EffectUnit unit) const { return _models[unit]; }

private:
    void InitEffectUnit(EffectUnits units) override;
    void ReleaseEffectUnit(EffectUnits units) override;
    void BuildDrawData(const Vec3& camera, float elapsed) override;

    RefPtr<Sprite3D> takeSpare();
    RefPtr<Sprite3D> copyParent();
    RefPtr<Sprite3D> buildModel();
    void start(Sprite3D& model);
    void addUnitEffect(Sprite3D& model);
    void keepCopyPlaying(Sprite3D& model, EffectUnit unit) const;

    const CModelEmitterRes& _settings;
    std::vector<RefPtr<Sprite3D>> _models;  // by unit
    /// Models of dead units, for the next ones.
    std::vector<RefPtr<Sprite3D>> _spares;
    /// The first model's own transform, which all keep under their unit's.
    std::optional<Mat4> _baseTransform;
    bool _isModelMissing = false;
};

}  // namespace engine
