#include "effect/resources/CEmitterRes.h"

#include "effect/emitters/CEmitter.h"
#include "effect/files/CGetInfo.h"
#include "effect/files/CRenderStyleMgr.h"
#include "effect/files/EffectFileSettings.h"
#include "effect/resources/CEffectRes.h"
#include "effect/resources/UnitTimeline.h"
#include "effect/resources/readEmitterBlock.h"

namespace engine {

CEmitterRes::CEmitterRes(const CEffectRes& owner, int type, const TextureFailures& failures)
    : m_pEffectRes(&owner),
      m_Type(type),
      m_Texture(failures.main),
      m_MaskTexture(failures.mask),
      m_AlphaCullTexture(failures.alphaCull),
      _failures(failures) {}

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
    if (_failures.main) m_Texture.setPath(path + settings.textureExtension);
}

void CEmitterRes::LoadMaskTexture(std::string path) {
    if (_failures.mask) m_MaskTexture.setPath(std::move(path));
}

void CEmitterRes::LoadAlphaCullTexture(std::string path) {
    if (_failures.alphaCull) m_AlphaCullTexture.setPath(std::move(path));
}

// --- Main thread ---

void CEmitterRes::loadFiles(bool async) {
    if (async) {
        CRenderStyleMgr::getInstance()->LoadRenderStyleAsync(_styleName);
    } else {
        CRenderStyleMgr::getInstance()->GetRenderStyle(_styleName);
    }
    for (EffectTexture* texture : {&m_Texture, &m_MaskTexture, &m_AlphaCullTexture}) texture->load(async);
}

bool CEmitterRes::IsReady() {
    const CRenderStyle* style = CRenderStyleMgr::getInstance()->findRenderStyle(_styleName);
    if (!style) return false;
    m_Style = *style;
    return m_Texture.isSettled() && m_MaskTexture.isSettled() && m_AlphaCullTexture.isSettled();
}

std::unique_ptr<CEmitter> CEmitterRes::CreateEmitter(CEffect&) const {
    return nullptr;
}

}  // namespace engine
