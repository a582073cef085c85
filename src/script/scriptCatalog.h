#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

namespace engine {

struct ScriptMethod;
struct ScriptType;

/// What a module has been given. The authors' page docs/scripts.md is written from this.
struct CatalogModule {
    std::vector<std::span<const ScriptMethod>> functions;
    std::map<std::string, const ScriptType*> types;
};

/// By the modules' names.
inline std::map<std::string, CatalogModule>& scriptCatalog() {
    static std::map<std::string, CatalogModule> modules;
    return modules;
}

}  // namespace engine
