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
    bool _enabled = true;
    bool _changed = true;
    Scene* _scene = nullptr;  // While the light stands in it.
};

}  // namespace engine
