#include "effect/effectCaches.h"

#include "base/DeleteQueue.h"
#include "effect/drawing/EffectShaderCache.h"
#include "effect/files/CRenderStyleMgr.h"
#include "effect/resources/CResMgr.h"
#include "scene/Director.h"

namespace engine {

void RemoveEffect3DCacheData() {
    const DeleteQueue::ImmediateSection section;
    EffectShaderCache::getInstance()->clearPrograms();
    CResMgr::getInstance()->removeUnusedEffectRes();
}

static void clearEffectCaches() {
    CResMgr::getInstance()->clear();
    CRenderStyleMgr::getInstance()->clear();
    EffectShaderCache::destroyInstance();
}

void clearEffectCachesAtReset() {
    [[maybe_unused]] static const bool registered = (Director::addResetStep(11, clearEffectCaches), true);
}

}  // namespace engine
