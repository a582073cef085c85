#pragma once

namespace engine {

/// Shadows and fog over the whole scene. Neither exists yet, so marks are not kept.
class GlobalEffectManager {
public:
    static GlobalEffectManager* getInstance() {
        static GlobalEffectManager manager;
        return &manager;
    }

    // Around the draw of a mesh whose place on the screen the effects must know.
    void beginStencilMark() {}
    void endStencilMark() {}
};

}  // namespace engine
