#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "base/RefPtr.h"
#include "model/animation/Animation3D.h"

namespace engine {

/// The animations that have been loaded. A key is the file's name, "#" and the animation's name. Main thread only.
class Animation3DCache {
public:
    static Animation3DCache* getInstance();

    /// Null for an unknown key.
    Animation3D* getAnimation(const std::string& key) const;
    /// An animation that has the key already stays, and is returned.
    Animation3D* addAnimation(const std::string& key, Animation3DData data);
    /// Loads the file's first animation. The callback hears whether it is here now: at once when it was already, never
    /// after a restart.
    void loadAnimAsync(const std::string& file, std::function<void(bool)> callback = {});
    void removeAllAnimations() { _animations.clear(); }

private:
    Animation3DCache();

    std::unordered_map<std::string, RefPtr<Animation3D>> _animations;
    std::unordered_set<std::string> _loading;
};

}  // namespace engine
