#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "base/Ref.h"
#include "base/RefPtr.h"

namespace engine {

class GLProgram;

/// All shader programs by key (ProgramKey.h). The built-in ones are compiled on first use and live as long as the
/// cache; others are added by those who draw with them.
class GLProgramCache : public Ref {
public:
    static GLProgramCache* getInstance();
    static void destroyInstance();
    ~GLProgramCache() override;

    /// Null for an unknown key.
    GLProgram* getGLProgram(const std::string& key) const;
    /// Takes the place of the program that the key had. Null is allowed and found as null.
    void addGLProgram(GLProgram* program, const std::string& key);
    /// Drops every program that only the cache holds.
    void removeUnusedGLPrograms();
    /// Drops the lit programs, whose keys contain "Normal": they are made anew when the number of lights changes.
    void removeNormalPrograms();
    /// Compiles the built-in programs again after the loss of the GL context. Those who hold them keep them.
    void reloadDefaultGLPrograms();

    size_t size() const { return _programs.size(); }

private:
    GLProgramCache();
    void loadDefaultGLPrograms();

    std::unordered_map<std::string, RefPtr<GLProgram>> _programs;
    // The second reference keeps them from looking unused.
    std::vector<RefPtr<GLProgram>> _builtInPrograms;
};

}  // namespace engine
