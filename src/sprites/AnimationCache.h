#pragma once

#include <string>

#include "base/Map.h"
#include "base/Ref.h"
#include "base/Value.h"
#include "sprites/Animation.h"

namespace engine {

/// Animations by name.
class AnimationCache : public Ref {
public:
    static AnimationCache* getInstance();
    static void destroyInstance();

    /// Takes the place of the one that has the name.
    void addAnimation(Animation* animation, const std::string& name) { _animations.insert(name, animation); }
    void removeAnimation(const std::string& name) { _animations.erase(name); }
    /// Null for an unknown name.
    Animation* getAnimation(const std::string& name) const { return _animations.at(name); }

    /// A property list of animations, with the sprite sheets that they use.
    void addAnimationsWithFile(const std::string& plist);
    void addAnimationsWithDictionary(const ValueMap& dictionary, const std::string& plist);

private:
    Map<std::string, Animation*> _animations;
};

}  // namespace engine
