#pragma once

#include <map>
#include <set>

#include "particle3d/script/PSMaterial.h"

namespace engine {

/// All the materials loaded so far. The first of a name stays. Main thread only.
class PSMaterialCache {
public:
    static PSMaterialCache* getInstance();

    /// False for a file without statements. One that was compiled before adds nothing.
    bool loadMaterials(const std::string& fullPath);
    /// Every ".material" file in and below the folder, unless that was done before.
    void loadMaterialsFromSearchPaths(const std::string& folder);

    void addMaterial(const PSMaterial& material) { _materials.try_emplace(material.name, material); }
    /// Null when there is none.
    const PSMaterial* getMaterial(const std::string& name) const;
    void removeAllMaterials();

private:
    std::map<std::string, PSMaterial> _materials;
    std::set<std::string> _loadedFolders;
};

/// Forgets all materials and compiled scripts. Systems that were made from them go on as they are.
void purgeParticle3DCaches();

}  // namespace engine
