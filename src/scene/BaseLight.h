#pragma once

#include "scene/Node.h"

namespace engine {

/// A light. While it is on, the scene it stands in knows it; things choose their lights by flags.
class BaseLight : public Node {
public:
    BaseLight() = default;

    uint32_t getLightFlag() const { return _lightFlag; }
    void setLightFlag(uint32_t flag);
    bool isEnabled() const { return _enabled; }
    void setEnabled(bool enabled);
    /// It shines with its colour times this.
    float getIntensity() const { return _intensity; }
    void setIntensity(float intensity);
    bool isShadowEnabled() const { return _shadowEnabled; }
    /// Only a directional light has shadows; the others just remember the wish.
    virtual void enableShadow(bool enabled) { _shadowEnabled = enabled; }

    /// Has a setter changed the light since its scene last drew?
    bool isChanged() const { return _changed; }
    void clearChanged() { _changed = false; }

    void onEnter() override;

protected:
    /// Every setter that changes how the light shines calls it.
    void markChanged() { _changed = true; }
    void onLeave() override;

private:
    uint32_t _lightFlag = 1;
    float _intensity = 1;
    bool _enabled = true;
    bool _shadowEnabled = false;
    bool _changed = true;
    Scene* _scene = nullptr;  // While the light stands in it.
};

}  // namespace engine
