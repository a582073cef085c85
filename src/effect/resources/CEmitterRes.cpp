#include "effect/resources/CEmitterRes.h"

#include <algorithm>

#include "effect/emitters/CEmitter.h"
#include "effect/files/CGetInfo.h"
#include "effect/files/CRenderStyleMgr.h"
#include "effect/files/EffectFileSettings.h"
#include "effect/resources/CEffectRes.h"
#include "effect/resources/UnitTimeline.h"
#include "effect/resources/readEmitterBlock.h"

namespace engine {

CEmitterRes::CEmitterRes(const CEffectRes& owner, int type, std::initializer_list<Picture> pictures)
    : m_pEffectRes(&owner), m_Type(type) {
    for (const auto& [texture, failure] : pictures) {
        this->*texture = EffectTexture(failure);
        _pictures.push_back(&(this->*texture));
    }
}

bool CEmitterRes::isReversed() const {
    return m_pEffectRes->isReversed();
}

// --- Reading ---

void CEmitterRes::Load(CGetInfo& input, int version, const EffectFileSettings& settings) {
    const std::string folder = settings.root + input.word();
    LoadTexture(folder + "/" + NormalizePath(input.word()), settings);
    input.skipNumbers(1);
    _styleName = input.word();

    UnitTimeline timeline(*this);
    readEmitterBlock({input, version, settings, *this, timeline});
    timeline.read(input);
    if (input.failed()) return;
    timeline.buildActions();
    OnLoaded();
}

void CEmitterRes::LoadTexture(const std::string& path, const EffectFileSettings& settings) {
    m_Texture.setPath(path + settings.textureExtension);
}

// --- Main thread ---

void CEmitterRes::loadFiles(bool async) {
    if (async) {
        CRenderStyleMgr::getInstance()->LoadRenderStyleAsync(_styleName);
    } else {
        CRenderStyleMgr::getInstance()->GetRenderStyle(_styleName);
    }
    for (EffectTexture* picture : _pictures) picture->load(async);
}

bool CEmitterRes::IsReady() {
    const CRenderStyle* style = CRenderStyleMgr::getInstance()->findRenderStyle(_styleName);
    if (!style) return false;
    m_Style = *style;
    return std::ranges::all_of(_pictures, &EffectTexture::isSettled);
}

std::unique_ptr<CEmitter> CEmitterRes::CreateEmitter(CEffect&) const {
    return nullptr;
}

}  // namespace engine
