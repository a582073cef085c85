#pragma once

#include "effect/models/CPeeReader.h"
#include "effect/models/DescriptionCache.h"

namespace engine {

/// The ".pee" files, by their names alone: two folders that use one name share the file that was loaded first.
class PeeManager : public DescriptionCache<CPeeReader> {
public:
    static PeeManager* getInstance() {
        // Never deleted: at the program's end there is no GL to give its textures back to.
        static auto* manager = new PeeManager;
        return manager;
    }

    /// Null for a missing or damaged file.
    CPeeReader* LoadPee(const std::string& folder, const std::string& name) { return load(name, folder + "/" + name); }
    /// True once the load has ended; find(name) then has the file, unless it failed.
    bool LoadPeeAsync(const std::string& folder, const std::string& name) {
        return loadAsync(name, folder + "/" + name, "load %s failed.");
    }
};

}  // namespace engine
