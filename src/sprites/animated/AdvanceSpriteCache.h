#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "sprites/animated/AdvanceSpriteConfig.h"

namespace engine::extension {

struct AnimationBundle;

/// Animation files, each read once, and the animations built from them while sprites use them. A file's key is its name
/// as it was given. Main thread only.
class AdvanceSpriteCache {
public:
    using Config = std::shared_ptr<const AdvanceSpriteConfig>;
    /// Gets null when the file can't be read.
    using Callback = std::function<void(const Config&)>;

    static AdvanceSpriteCache* getInstance();
    /// Who waits for a file is not called any more.
    static void destroyInstance();

    /// Never reads.
    Config getConfig(const std::string& name) const;
    /// Null when it can't be read.
    Config addAdvanceSpriteConfig(const std::string& name);
    /// Calls back at once for a file that is here already.
    void addAdvanceSpriteConfigAsync(const std::string& name, Callback callback);
    /// The same, and its sprite sheet as well.
    void preloadAsync(const std::string& name, Callback callback);

    /// The sheet must be loaded.
    std::shared_ptr<const AnimationBundle> getAnimationBundle(const AdvanceSpriteConfig& config,
                                                              const std::string& name);

    // Sprites keep the animations that they have.
    void removeAdvanceSpriteConfig(const std::string& name) { _configs.erase(name); }
    void removeAllConfigs();

private:
    struct Request {
        std::string name;
        std::shared_ptr<AdvanceSpriteConfig> config;
    };

    /// One that has the name already stays, and is returned.
    Config store(const std::string& name, const std::shared_ptr<AdvanceSpriteConfig>& config);
    void onConfigLoaded(const Request& request);

    std::map<std::string, Config> _configs;
    std::map<std::string, std::weak_ptr<const AnimationBundle>> _bundles;
    std::map<const Request*, Callback> _waiting;  // The callbacks stay here, since workers must not touch them.
};

}  // namespace engine::extension
