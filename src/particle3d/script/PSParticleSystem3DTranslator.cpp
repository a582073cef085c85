#include "particle3d/script/PSParticleSystem3DTranslator.h"

#include "particle3d/PSParticleSystem3D.h"
#include "particle3d/affectors/PSAffector.h"
#include "particle3d/emitters/PSMeshSurfaceEmitter.h"
#include "particle3d/observers/PSObserver.h"
#include "particle3d/renderers/PSParticle3DModelRender.h"
#include "particle3d/script/PSManager.h"
#include "particle3d/script/PSMaterialCache.h"

namespace engine {

static const PSMaterial* materialOf(const PSTechnique& technique) {
    return PSMaterialCache::getInstance()->getMaterial(technique.materialName);
}

static void setScale(PSParticleSystem3D& system, const Vec3& scale) {
    system.setScaleX(scale.x);
    system.setScaleY(scale.y);
    system.setScaleZ(scale.z);
}

static const char* setMaterial(PSTechnique& technique, const std::string& name) {
    technique.materialName = name;
    const PSMaterial* material = materialOf(technique);
    if (!material) return "the name of a material that has been loaded";
    technique.blendFunc = material->blendFunc;
    return nullptr;
}

static constexpr PSKeyword<PSParticleSystem3D> systemKeywords[] = {
    keyword<setScale>("scale"),
    keyword<[](PSParticleSystem3D& s, float scale) { s.getTechnique().scaleVelocity = scale; }>("scale_velocity"),
    keyword<[](PSParticleSystem3D& s, bool local) { s.getTechnique().keepLocal = local; }>("keep_local"),
};

static constexpr PSKeyword<ParticleSystem3D> nodeKeywords[] = {
    keyword<&ParticleSystem3D::setPosition3D>("position"),
};

static constexpr PSKeyword<PSTechnique> techniqueKeywords[] = {
    keyword<&PSTechnique::enabled>("enabled"),
    keyword<&PSTechnique::keepLocal>("keep_local"),
    keyword<&PSTechnique::setParticleQuota>("visual_particle_quota"),
    keyword<&PSTechnique::setEmittedEmitterQuota>("emitted_emitter_quota"),
    keyword<&PSTechnique::setEmittedSystemQuota>("emitted_technique_quota"),
    keyword<setMaterial>("material"),
    keyword<[](PSTechnique& t, float width) { t.defaultSize.x = width; }>("default_particle_width"),
    keyword<[](PSTechnique& t, float height) { t.defaultSize.y = height; }>("default_particle_height"),
    keyword<[](PSTechnique& t, float depth) { t.defaultSize.z = depth; }>("default_particle_depth"),
    keyword<&PSTechnique::maxVelocity>("max_velocity"),
};

void PSParticleSystem3DTranslator::translate(const PSAbstractNode& block) {
    if (block.type != PSAbstractNode::OBJECT || block.name.empty()) return;
    _system.setName(block.name);
    const bool isAlias = block.keyword == "alias";
    if (isAlias || block.keyword == "system") block.noteUnderstood();
    block.noteKnownWord("technique");
    for (const auto& child : block.children) {
        applyKeyword(systemKeywords, _system, *child);
        if (child->isObject("technique")) {
            if (isAlias || block.keyword == "system") translateTechnique(*child);
        } else if (isAlias || child->isObject("system")) {
            translateComponent(*child, _system.getTechnique());
        }
    }
}

void PSParticleSystem3DTranslator::translateTechnique(const PSAbstractNode& block) {
    block.noteUnderstood();
    for (const char* word : {"affector", "behaviour", "emitter", "observer", "renderer"}) block.noteKnownWord(word);
    ParticleSystem3D* node = ParticleSystem3D::create();
    _system.addChild(node, 0, block.name);
    PSTechnique& technique = node->getTechnique();
    technique.name = block.name;
    technique.useOldTexture = _system.getTechnique().useOldTexture;
    for (const auto& child : block.children) {
        applyKeyword(nodeKeywords, *node, *child);
        applyKeyword(techniqueKeywords, technique, *child);
        translateComponent(*child, technique);
    }
    node->setLocalZOrder(technique.queueGroup.value_or(0));
}

void PSParticleSystem3DTranslator::translateComponent(const PSAbstractNode& block, PSTechnique& technique) {
    if (block.isObject("system")) translate(block);
    if (block.isObject("renderer")) translateRenderer(block, technique);
    if (block.isObject("emitter")) translateEmitter(block, technique);
    if (block.isObject("affector")) technique.addAffector(PSAffectorManager::getInstance().translate(block));
    if (block.isObject("behaviour")) technique.addBehaviourTemplate(PSBehaviourManager::getInstance().translate(block));
    if (block.isObject("observer")) translateObserver(block, technique);
}

void PSParticleSystem3DTranslator::translateEmitter(const PSAbstractNode& block, PSTechnique& technique) {
    auto emitter = PSEmitterManager::getInstance().translate(block);
    if (auto* surface = dynamic_cast<PSMeshSurfaceEmitter*>(emitter.get()); surface && !surface->meshName.empty()) {
        surface->build(modelPath(surface->meshName, technique));
    }
    technique.addEmitter(std::move(emitter));
}

void PSParticleSystem3DTranslator::translateObserver(const PSAbstractNode& block, PSTechnique& technique) {
    auto observer = PSObserverManager::getInstance().translate(block);
    if (!observer) return;
    block.noteKnownWord("handler");
    for (const auto& child : block.children) {
        if (child->isObject("handler"))
            observer->addEventHandler(PSEventHandlerManager::getInstance().translate(*child));
    }
    technique.addObserver(std::move(observer));
}

/// The first line counts.
static void setQueueGroup(PSTechnique& technique, uint32_t group) {
    if (!technique.queueGroup) technique.queueGroup = static_cast<int>(group);
}

static constexpr PSKeyword<PSTechnique> rendererKeywords[] = {keyword<setQueueGroup>("render_queue_group")};

void PSParticleSystem3DTranslator::translateRenderer(const PSAbstractNode& block, PSTechnique& technique) {
    auto render = PSRenderManager::getInstance().translate(block);
    if (!render) return;
    applyKeywords(rendererKeywords, technique, block);
    if (auto* entity = dynamic_cast<PSParticle3DModelRender*>(render.get())) {
        std::string& file = entity->models.modelFile;
        if (file.empty()) {
            block.refuse("a mesh_name in it");
            return;
        }
        file = modelPath(file, technique);
    }
    if (const PSMaterial* material = materialOf(technique)) {
        render->depthTest = material->depthTest;
        render->depthWrite = material->depthWrite;
        if (!material->textureFile.empty()) render->loadTexture(_folder + material->textureFile, technique);
    }
    technique.setRender(std::move(render));
}

/// Whatever ending the script gives a model, it is kept as a ".c3b".
std::string PSParticleSystem3DTranslator::modelPath(const std::string& meshName, const PSTechnique& technique) const {
    return (materialOf(technique) ? _folder : "") + meshName.substr(0, meshName.rfind('.') + 1) + "c3b";
}

}  // namespace engine
