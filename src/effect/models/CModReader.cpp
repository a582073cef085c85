#include "effect/models/CModReader.h"

#include "actions/Repeat.h"
#include "effect/Effect3D.h"
#include "effect/models/ModManager.h"
#include "effect/models/PeeManager.h"
#include "effect/models/readMod.h"
#include "effect/resources/CResMgr.h"
#include "math/angles.h"
#include "model/Sprite3D.h"
#include "model/Sprite3DCache.h"
#include "model/animation/Animate3D.h"
#include "model/animation/Animation3DCache.h"

namespace engine {

bool CModReader::Load(CGetInfo& input, const EffectFileSettings& settings) {
    return readMod(input, settings.root, *this);
}

// --- Loading what it names ---

void CModReader::preloadResAsync() {
    const auto awaited = [this] {
        ++_pendingLoads;
        return [reader = RefPtr(this)](bool) { --reader->_pendingLoads; };
    };
    if (!animationFile.empty()) Animation3DCache::getInstance()->loadAnimAsync(animationFile, awaited());
    if (!modelFile.empty()) Sprite3DCache::getInstance()->addFileToCacheAsync(modelFile, awaited());
}

bool CModReader::checkModResLoaded(bool reversed) {
    if (!std::exchange(_isPreloaded, true)) preloadResAsync();
    PeeManager* pees = PeeManager::getInstance();
    bool settled = _pendingLoads == 0;
    for (const std::string& name : materialFiles) {
        settled &= pees->LoadPeeAsync(folder, name) && (!pees->find(name) || pees->find(name)->isLoaded());
    }
    CResMgr* files = CResMgr::getInstance();
    for (const WornEffect& effect : effects) files->preload(effect.path, reversed);
    return settled && std::ranges::all_of(
                          effects, [&](const WornEffect& effect) { return files->isSettled(effect.path, reversed); });
}

// --- Dressing a model ---

void CModReader::animate(Sprite3D& model) const {
    if (animationFile.empty()) return;
    Animation3D* animation = Animation3D::create(animationFile);
    if (!animation) return logDebugError("%s not exists.", animationFile.c_str());
    model.runAction(RepeatForever::create(Animate3D::create(animation)));
}

void CModReader::addEffects(Sprite3D& model, const CEffect* outer) const {
    for (const WornEffect& worn : effects) {
        Node* holder = worn.bone.empty() ? &model : model.getAttachNode(worn.bone);
        if (!holder) continue;
        Effect3D* effect =
            outer ? Effect3D::createNested(worn.path, *outer, false) : Effect3D::create(worn.path, true, false);
        if (!effect) continue;
        effect->setScale(worn.scale);
        effect->setRotation3D(worn.rotation * degreesPerRadian);
        effect->setPosition3D(worn.position);
        effect->setCameraMask(model.getCameraMask());
        holder->addChild(effect);
    }
}

void CModReader::applyPeeMaterials(Sprite3D& model, bool mayCastShadow) {
    for (const std::string& name : materialFiles) {
        CPeeReader* pee = PeeManager::getInstance()->LoadPee(folder, name);
        if (!pee) continue;
        if (!model.getMeshByName(pee->meshName) && !_hasReportedMeshes) {
            logError("pee(%s): cannot find material %s", name.c_str(), pee->meshName.c_str());
        }
        pee->applyPictures(model);
        if (mayCastShadow) model.setCastShadow(pee->castsShadow);
    }
    _hasReportedMeshes = true;
}

static void applyMod(Sprite3D& model, const std::string& path) {
    const CModReader* mod = ModManager::getInstance()->LoadMod(path);
    if (!mod) return;
    mod->animate(model);
    mod->addEffects(model, nullptr);
    for (const std::string& name : mod->materialFiles) {
        CPeeReader* pee = PeeManager::getInstance()->LoadPee(mod->folder, name);
        if (!pee) continue;
        if (!model.getMeshByName(pee->meshName)) {
            logError("mod(%s) can't find mesh(%s)", path.c_str(), pee->meshName.c_str());
            continue;
        }
        pee->applyPictures(model);
        pee->applyStyle(model);
    }
}

[[maybe_unused]] static const bool hooked = (Sprite3D::applyModHook = applyMod, true);

}  // namespace engine
