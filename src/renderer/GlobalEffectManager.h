#pragma once

#include "base/Ref.h"

namespace engine {

/// Shadows and fog over the whole scene. Neither exists yet, so marks are not kept.
class GlobalEffectManager : public Ref {
public:
    static GlobalEffectManager* getInstance() {
        static auto* const manager = new GlobalEffectManager;
        return manager;
    }

    // Around the draw of a mesh whose place on the screen the effects must know.
    void beginStencilMark() {}
    void endStencilMark() {}
};

}  // namespace engine
