#include "effect/resources/CModelEmitterRes.h"

#include "effect/emitters/CModelEmitter.h"
#include "effect/models/ModManager.h"

namespace engine {

void CModelEmitterRes::SetSelfRotate(int mode, const ValueRange<float>& angle) {
    m_EmitterActions.push_back(CEmitterSelfRotateAction{Mat4::IDENTITY, mode, angle, isReversed()});
}

void CModelEmitterRes::loadFiles(bool async) {
    NodeEmitterRes::loadFiles(async);
    if (m_CopyParent) return;
    _waitsForDescription = async;
    if (async) {
        ModManager::getInstance()->LoadModAsync(_descriptionPath);
    } else {
        _description = ModManager::getInstance()->LoadMod(_descriptionPath);
    }
}

bool CModelEmitterRes::IsReady() {
    if (_waitsForDescription) {
        if (!ModManager::getInstance()->LoadModAsync(_descriptionPath)) return false;
        _description = ModManager::getInstance()->find(_descriptionPath);
        if (_description && !_description->checkModResLoaded(isReversed())) return false;
    }
    return NodeEmitterRes::IsReady();
}

std::unique_ptr<CEmitter> CModelEmitterRes::CreateEmitter(CEffect& effect) const {
    return std::make_unique<CModelEmitter>(effect, *this);
}

}  // namespace engine
