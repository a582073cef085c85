#include "effect/emitters/CModelEmitter.h"

#include "base/log.h"
#include "effect/Effect3D.h"
#include "effect/drawing/ModelEmitterCommand.h"
#include "renderer/textures/StraightAlphaSection.h"

namespace engine {

static constexpr size_t maxSpares = 3;
/// Next to standing still: at speed 0 a copy would give its animation up.
static constexpr float holdingSpeed = 0.0001f;

CModelEmitter::CModelEmitter(CEffect& owner, const CModelEmitterRes& resource)
    : NodeEmitter(owner, resource), _settings(resource) {
    _pool.allocate(_models);
}

std::shared_ptr<EffectCommand> CModelEmitter::createCommand() const {
    return std::make_shared<ModelEmitterCommand>(*this);
}

void CModelEmitter::onRenderFlagsChanged() {
    for (Sprite3D* model : _models) {
        if (model) model->enableBloom(_owner.getRenderFlags() & EFFECT_BLOOM);
    }
}

// --- Birth and death ---

static void removeEffects(Node& node) {
    const Vector<Node*> children = node.getChildren();
    for (Node* child : children) {
        if (dynamic_cast<Effect3D*>(child)) {
            node.removeChild(child);
        } else {
            removeEffects(*child);
        }
    }
}

RefPtr<Sprite3D> CModelEmitter::takeSpare() {
    if (_spares.empty()) return nullptr;
    RefPtr<Sprite3D> model = std::move(_spares.back());
    _spares.pop_back();
    return model;
}

RefPtr<Sprite3D> CModelEmitter::copyParent() {
    Sprite3D* parent = _owner.getParentSprite();
    RefPtr<Sprite3D> model = takeSpare();
    if (!parent) return model;
    if (model) {
        // As a new copy would stand. The parent may play nothing now, or be moved by an action.
        model->stopAnim();
        model->copyPose(*parent);
    } else {
        model = parent->clone();
    }

    const float start = _settings.m_AnimationStart.value_or(-1);
    if (!_settings.m_OwnAnimation) {
        model->syncAnimation(*parent, true, -1, 1);
    } else if (_settings.m_Hold) {
        model->syncAnimation(*parent, true, start, *_settings.m_Hold > 0 ? holdingSpeed : 1);
    } else if (start >= 0) {
        model->syncAnimation(*parent, true, start, -1);
    }
    return model;
}

RefPtr<Sprite3D> CModelEmitter::buildModel() {
    CModReader* description = _settings.getDescription();
    if (!description || description->modelFile.empty() || _isModelMissing) return nullptr;
    RefPtr<Sprite3D> model = takeSpare();
    if (model) return model;

    const StraightAlphaSection section;
    model = Sprite3D::create(description->modelFile);
    _isModelMissing = !model;
    if (model) description->applyPeeMaterials(*model, _settings.m_CastShadow);
    return model;
}

void CModelEmitter::addUnitEffect(Sprite3D& model) {
    const std::string& path = _settings.m_EffectPath;
    if (path.empty()) return;
    Effect3D* effect = Effect3D::createNested(path, _owner, false);
    if (!effect) {
        if (_owner.mayNest(path)) logError("create model emitter overlay gfx failed %s", path.c_str());
        return;
    }
    effect->setCameraMask(model.getCameraMask());
    effect->setAutoRemoveOnFinish(true);
    model.addChild(effect, -1);
}

void CModelEmitter::start(Sprite3D& model) {
    if (!_baseTransform) _baseTransform = model.getNodeToParentTransform();
    model.setCameraMask(_owner.getNode().getCameraMask());
    model.enableBloom(_owner.getRenderFlags() & EFFECT_BLOOM);
    model.setBlendAndCull(_settings.m_Style.GetBlendFunc(), _settings.m_Style.GetCullFace());
    addUnitEffect(model);
    if (const CModReader* description = _settings.getDescription()) {
        description->animate(model);
        description->addEffects(model, &_owner);
    }
    model.onEnter();
}

void CModelEmitter::InitEffectUnit(EffectUnits units) {
    for (const EffectUnit unit : units) {
        _models[unit] = _settings.m_CopyParent ? copyParent() : buildModel();
        if (_models[unit]) start(*_models[unit]);
    }
}

void CModelEmitter::ReleaseEffectUnit(EffectUnits units) {
    for (const EffectUnit unit : units) {
        const RefPtr<Sprite3D> model = std::exchange(_models[unit], nullptr);
        if (!model) continue;
        removeEffects(*model);
        model->onExitAndCleanup();
        if (_spares.size() < maxSpares) _spares.push_back(model);
    }
}

// --- Each frame ---

void CModelEmitter::keepCopyPlaying(Sprite3D& model, EffectUnit unit) const {
    const float hold = _settings.m_Hold.value_or(0);
    if (hold > 0 && _pool.age[unit] >= hold * 1000 && model.getAnimSpeed() < 1) model.setAnimSpeed(1);
    if (!_settings.m_FollowParent || _settings.m_OwnAnimation) return;
    if (const Sprite3D* parent = _owner.getParentSprite()) model.syncAnimation(*parent, false, -1, 1);
}

void CModelEmitter::BuildDrawData(const Vec3& camera, float elapsed) {
    Transform(camera, elapsed, true, false);
    for (const EffectUnit unit : _pool.active) {
        Sprite3D* model = _models[unit];
        if (!model) continue;
        if (_settings.m_CopyParent) keepCopyPlaying(*model, unit);
        placeNode(*model, unit, *_baseTransform);
        if (!_pool.color.empty()) model->setColorAndOpacity(_pool.color[unit]);
    }
}

}  // namespace engine
