#include "effect/resources/NodeEmitterRes.h"

#include "effect/resources/CResMgr.h"

namespace engine {

void NodeEmitterRes::SetSelfRotateXYZ(const ValueRange<Vec3>& angles) {
    m_EmitterActions.push_back(CEmitterSelfRotateActionXYZ{angles, isReversed()});
}

void NodeEmitterRes::loadFiles(bool async) {
    CEmitterRes::loadFiles(async);
    // Otherwise the first unit loads it.
    _waitsForEffect = async && !m_EffectPath.empty();
    if (_waitsForEffect) CResMgr::getInstance()->preload(m_EffectPath, isReversed());
}

bool NodeEmitterRes::IsReady() {
    return CEmitterRes::IsReady() &&
           (!_waitsForEffect || CResMgr::getInstance()->isSettled(m_EffectPath, isReversed()));
}

}  // namespace engine
