#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "base/RefProxy.h"
#include "effect/files/CRenderStyle.h"
#include "effect/files/EffectTexture.h"
#include "effect/units/emitterActions.h"
#include "effect/units/unitActions.h"

namespace engine {

class CEffect;
class CEffectRes;
class CEmitter;
class CGetInfo;
struct EffectFileSettings;

/// One emitter as its file describes it, shared by all that play the file. It is read on any thread; the main thread
/// then loads the style and the pictures it names. This base is the kind that shows nothing. Times are ms.
class CEmitterRes : public RefProxy {
public:
    /// What happens to a unit at the end of its life.
    enum class LifeMode { DIE, RESTART, HOLD, CYCLE };
    enum class QuadKind { FIXED, FACING, ALONG_MOTION, UPRIGHT };
    /// What turns with a quad's spin.
    enum LockMode { LOCK_MASK = 1, LOCK_TEXTURE = 2 };
    /// A picture that a kind shows, and what is logged when it can't be loaded, with "%s" for the path.
    struct Picture {
        EffectTexture CEmitterRes::*texture;
        const char* failure;
    };

    /// Pictures that aren't among these are never loaded, even if the file names them.
    CEmitterRes(const CEffectRes& owner, int type, std::initializer_list<Picture> pictures = {});

    // --- Reading. A damaged text leaves the input failed ---
    void Load(CGetInfo& input, int version, const EffectFileSettings& settings);
    void LoadMaskTexture(std::string path) { m_MaskTexture.setPath(std::move(path)); }
    void LoadAlphaCullTexture(std::string path) { m_AlphaCullTexture.setPath(std::move(path)); }
    // Radians. Kinds that don't turn ignore these.
    virtual void SetSelfRotate(int /*mode*/, const ValueRange<float>& /*angle*/) {}
    virtual void SetSelfRotateXYZ(const ValueRange<Vec3>& /*angles*/) {}
    virtual void SetRotateAxis(const Vec3& /*axis*/) {}

    // --- Main thread ---
    /// Loads what the emitter names, at once or in the background.
    virtual void loadFiles(bool async);
    /// True when nothing more is to be waited for. A file that can't be loaded holds nothing up.
    virtual bool IsReady();
    /// Null for a kind that shows nothing.
    virtual std::unique_ptr<CEmitter> CreateEmitter(CEffect& effect) const;

    bool isLoop() const { return m_Endless || m_LifeMode != LifeMode::DIE; }
    bool isReversed() const;

    const CEffectRes* const m_pEffectRes;  // It owns this one.
    const int m_Type;

    // --- When units are born, and how long they live ---
    int m_StartTime = 0;
    ValueRange<int> m_Life;
    ValueRange<int> m_Interval;
    ValueRange<int> m_Burst{1, 1};
    ValueRange<int> m_Total;
    ValueRange<int> m_Capacity;
    bool m_Endless = false;
    LifeMode m_LifeMode = LifeMode::DIE;
    /// Units stay where they were born when the effect moves on.
    bool m_WorldSpace = false;

    // --- What happens to them, and the arrays that this needs ---
    std::vector<CEmitterAction> m_EmitterActions;
    std::vector<CEffectUnitAction> m_UnitActions;
    bool m_UseSpin = false;
    bool m_UseTexGrid = false;
    bool m_UseColor = false;
    bool m_UseUVOffset = false;
    bool m_UseVelocity = false;
    bool m_UseHeading = false;

    // --- How they look ---
    CRenderStyle m_Style;
    EffectTexture m_Texture;
    EffectTexture m_MaskTexture;
    EffectTexture m_AlphaCullTexture;
    int m_GridColumns = 1;
    int m_GridRows = 1;
    /// In place of the picture's size, unless 0.
    int m_SizeW = 0;
    int m_SizeH = 0;
    /// Multiplies the picture's colour.
    float m_Scale = 1;
    QuadKind m_QuadKind = QuadKind::FIXED;
    int m_LockMode = 0;
    bool m_PremultipliedBlend = false;

protected:
    /// The file that the emitter names first: the picture, for most kinds. The path has no ending yet.
    virtual void LoadTexture(const std::string& path, const EffectFileSettings& settings);
    /// After the last keyword.
    virtual void OnLoaded() {}

private:
    std::vector<EffectTexture*> _pictures;
    std::string _styleName;
};

}  // namespace engine
