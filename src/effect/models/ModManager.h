#pragma once

#include "effect/models/CModReader.h"
#include "effect/models/DescriptionCache.h"

namespace engine {

/// The ".mod" files, by their paths.
class ModManager : public DescriptionCache<CModReader> {
public:
    static ModManager* getInstance() {
        static auto* manager = new ModManager;
        return manager;
    }

    /// Null for a missing or damaged file.
    CModReader* LoadMod(const std::string& path) { return load(path, path); }
    /// True once the load has ended; find(path) then has the file, unless it failed.
    bool LoadModAsync(const std::string& path) { return loadAsync(path, path, "load mod:%s failed."); }
};

}  // namespace engine
