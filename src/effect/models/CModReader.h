#pragma once

#include <string>
#include <vector>

#include "base/RefProxy.h"
#include "math/AABB.h"

namespace engine {

class CEffect;
class CGetInfo;
class Sprite3D;
struct EffectFileSettings;

/// A ".mod" file: a model with the ".pee" files of its meshes, an animation, and effects that it wears.
class CModReader : public RefProxy {
public:
    struct WornEffect {
        std::string path;
        /// Empty for one that is placed on the model itself.
        std::string bone;
        Vec3 position;
        float scale = 1;
        /// Radians.
        Vec3 rotation;
    };

    /// Any thread. False for a damaged text; one that only ends early keeps what it has.
    bool Load(CGetInfo& input, const EffectFileSettings& settings);

    // --- Main thread ---
    /// Loads all that it names in the background; true when there is nothing more to wait for.
    bool checkModResLoaded(bool reversed);
    /// Runs the animation for ever.
    void animate(Sprite3D& model) const;
    /// `outer` is the effect that the model is a unit of, or null.
    void addEffects(Sprite3D& model, const CEffect* outer) const;
    /// For a unit, which casts a shadow if it may and its files allow it.
    void applyPeeMaterials(Sprite3D& model, bool mayCastShadow);

    std::string folder;
    std::vector<std::string> materialFiles;
    // Either may be empty.
    std::string modelFile;
    std::string animationFile;
    std::vector<WornEffect> effects;
    AABB box{Vec3::ZERO, Vec3::ZERO};

private:
    void preloadResAsync();

    bool _isPreloaded = false;
    int _pendingLoads = 0;
    bool _hasReportedMeshes = false;
};

}  // namespace engine
