#pragma once

#include <string>

#include "base/RefProxy.h"
#include "effect/files/EffectTexture.h"
#include "math/Vec2.h"

namespace engine {

class CGetInfo;
class Sprite3D;
struct EffectFileSettings;

/// A ".pee" file: how the meshes of one name look.
class CPeeReader : public RefProxy {
public:
    /// Any thread. False for a damaged text.
    bool Load(CGetInfo& input, const EffectFileSettings& settings);

    // --- Main thread ---
    /// Loads its pictures in the background; true when there is nothing more to wait for.
    bool isLoaded();
    /// Pictures, depth writes and flow: what the units of an effect take from it.
    void applyPictures(Sprite3D& model);
    /// Outline, shadows, wrap and style, which only a script's own model takes.
    void applyStyle(Sprite3D& model) const;
    /// In pictures a second.
    Vec2 getFlowSpeed() const { return flowSpeed * (0.005f / flowDivisor); }

    std::string meshName;
    EffectTexture diffuse{missing};
    /// There need be no such file.
    EffectTexture normalMap;
    std::string styleName;
    bool clamps = false;

    /// Where the flow shows; without it, everywhere.
    EffectTexture flowMask{missing};
    EffectTexture flowTexture{missing};
    Vec2 flowSpeed;
    float flowDivisor = 1;
    int flowMode = 0;
    int flowParameter = 0;

    bool writesDepth = true;
    bool allowsOutline = true;
    bool receivesShadow = false;
    bool castsShadow = true;

private:
    static constexpr char missing[] = "%s not exists.";

    void applyFlow(Sprite3D& model);
};

}  // namespace engine
