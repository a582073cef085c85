#include "particle3d/script/PSParticleSystem3DTranslator.h"

#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/affectors/PSAffector.h"
#include "particle3d/emitters/PSMeshSurfaceEmitter.h"
#include "particle3d/observers/PSObserver.h"
#include "particle3d/renderers/PSParticle3DModelRender.h"
#include "particle3d/script/PSManager.h"
#include "particle3d/script/PSMaterialCache.h"

namespace engine {

static const PSMaterial* materialOf(const PSParticleSystem3D& technique) {
    return PSMaterialCache::getInstance()->getMaterial(technique.getMaterialName());
}

static void setScale(PSParticleSystem3D& system, const Vec3& scale) {
    system.setScaleX(scale.x);
    system.setScaleY(scale.y);
    system.setScaleZ(scale.z);
}

static void setMaterial(PSParticleSystem3D& technique, const std::string& name) {
    technique.setMaterialName(name);
    if (const PSMaterial* material = materialOf(technique)) technique.setBlendFunc(material->blendFunc);
}

static constexpr PSKeyword<PSParticleSystem3D> systemKeywords[] = {
    keyword<setScale>("scale"),
    keyword<&PSParticleSystem3D::setParticleSystemScaleVelocity>("scale_velocity"),
    keyword<&PSParticleSystem3D::setKeepLocal>("keep_local"),
};

static constexpr PSKeyword<PSParticleSystem3D> techniqueKeywords[] = {
    keyword<&PSParticleSystem3D::setEnabled>("enabled"),
    keyword<&PSParticleSystem3D::setPosition3D>("position"),
    keyword<&PSParticleSystem3D::setKeepLocal>("keep_local"),
    keyword<&PSParticleSystem3D::setParticleQuota>("visual_particle_quota"),
    keyword<&PSParticleSystem3D::setEmittedEmitterQuota>("emitted_emitter_quota"),
    keyword<&PSParticleSystem3D::setEmittedSystemQuota>("emitted_technique_quota"),
    keyword<setMaterial>("material"),
    keyword<&PSParticleSystem3D::setDefaultWidth>("default_particle_width"),
    keyword<&PSParticleSystem3D::setDefaultHeight>("default_particle_height"),
    keyword<&PSParticleSystem3D::setDefaultDepth>("default_particle_depth"),
    keyword<&PSParticleSystem3D::setMaxVelocity>("max_velocity"),
};

void PSParticleSystem3DTranslator::translate(const PSAbstractNode& block) {
    if (block.type != PSAbstractNode::OBJECT || block.name.empty()) return;
    _system.setName(block.name);
    const bool isAlias = block.keyword == "alias";
    for (const auto& child : block.children) {
        applyKeyword(systemKeywords, _system, *child);
        if (child->isObject("technique")) {
            if (isAlias || block.keyword == "system") translateTechnique(*child);
        } else if (isAlias || child->isObject("system")) {
            translateComponent(*child, _system);
        }
    }
}

void PSParticleSystem3DTranslator::translateTechnique(const PSAbstractNode& block) {
    PSParticleSystem3D* technique = PSParticleSystem3D::create();
    technique->setUseOldTexture(_system.isUseOldTexture());
    _system.addChild(technique, 0, block.name);
    for (const auto& child : block.children) {
        applyKeyword(techniqueKeywords, *technique, *child);
        translateComponent(*child, *technique);
    }
}

void PSParticleSystem3DTranslator::translateComponent(const PSAbstractNode& block, PSParticleSystem3D& technique) {
    if (block.isObject("system")) translate(block);
    if (block.isObject("renderer")) translateRenderer(block, technique);
    if (block.isObject("emitter")) translateEmitter(block, technique);
    if (block.isObject("affector")) technique.addAffector(PSAffectorManager::getInstance().translate(block));
    if (block.isObject("behaviour")) technique.addBehaviourTemplate(PSBehaviourManager::getInstance().translate(block));
    if (block.isObject("observer")) translateObserver(block, technique);
}

void PSParticleSystem3DTranslator::translateEmitter(const PSAbstractNode& block, PSParticleSystem3D& technique) {
    auto emitter = PSEmitterManager::getInstance().translate(block);
    if (auto* surface = dynamic_cast<PSMeshSurfaceEmitter*>(emitter.get()); surface && !surface->meshName.empty()) {
        surface->build(modelPath(surface->meshName, technique));
    }
    technique.addEmitter(std::move(emitter));
}

void PSParticleSystem3DTranslator::translateObserver(const PSAbstractNode& block, PSParticleSystem3D& technique) {
    auto observer = PSObserverManager::getInstance().translate(block);
    if (!observer) return;
    for (const auto& child : block.children) {
        if (child->isObject("handler"))
            observer->addEventHandler(PSEventHandlerManager::getInstance().translate(*child));
    }
    technique.addObserver(std::move(observer));
}

/// The first "render_queue_group" orders the technique among its siblings.
static void applyQueueGroup(const PSAbstractNode& block, PSParticleSystem3D& technique) {
    for (const auto& line : block.children) {
        uint32_t group;
        if (line->keyword == "render_queue_group" && readValue(*line, group)) {
            return technique.setLocalZOrder(static_cast<int>(group));
        }
    }
}

void PSParticleSystem3DTranslator::translateRenderer(const PSAbstractNode& block, PSParticleSystem3D& technique) {
    auto render = PSRenderManager::getInstance().translate(block);
    if (!render) return;
    if (auto* entity = dynamic_cast<PSParticle3DModelRender*>(render.get())) {
        std::string& file = entity->models.modelFile;
        if (file.empty()) return;
        file = modelPath(file, technique);
    }
    if (const PSMaterial* material = materialOf(technique)) {
        render->depthTest = material->depthTest;
        render->depthWrite = material->depthWrite;
        if (!material->textureFile.empty()) render->loadTexture(_folder + material->textureFile, technique);
    }
    technique.setRender(std::move(render));
    applyQueueGroup(block, technique);
}

/// Whatever ending the script gives a model, it is kept as a ".c3b".
std::string PSParticleSystem3DTranslator::modelPath(const std::string& meshName,
                                                    const PSParticleSystem3D& technique) const {
    return (materialOf(technique) ? _folder : "") + meshName.substr(0, meshName.rfind('.') + 1) + "c3b";
}

}  // namespace engine
