#include "effect/effectCaches.h"

#include "base/DeleteQueue.h"
#include "base/once.h"
#include "effect/drawing/EffectShaderCache.h"
#include "effect/files/CRenderStyleMgr.h"
#include "effect/models/ModManager.h"
#include "effect/models/PeeManager.h"
#include "effect/resources/CResMgr.h"
#include "scene/Director.h"

namespace engine {

void RemoveEffect3DCacheData() {
    const DeleteQueue::ImmediateSection section;
    EffectShaderCache::getInstance()->clearPrograms();
    // Effects first: they hold descriptions.
    CResMgr::getInstance()->removeUnusedEffectRes();
    ModManager::getInstance()->removeUnused();
    PeeManager::getInstance()->removeUnused();
}

static void clearEffectCaches() {
    CResMgr::getInstance()->clear();
    ModManager::getInstance()->clear();
    PeeManager::getInstance()->clear();
    CRenderStyleMgr::getInstance()->clear();
    EffectShaderCache::destroyInstance();
}

void clearEffectCachesAtReset() {
    once([] { Director::addResetStep(ResetStep::RESOURCES, clearEffectCaches); });
}

}  // namespace engine
