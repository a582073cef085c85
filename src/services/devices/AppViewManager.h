#pragma once

#include "base/Ref.h"

namespace engine {

/// Hand devices lay a street map over the game with it. Here scripts only hold it.
class AppViewManager : public Ref {
public:
    static AppViewManager* getInstance() {
        static auto* const instance = new AppViewManager;
        return instance;
    }
};

}  // namespace engine
