#pragma once

#include <unordered_map>

#include "base/RefPtr.h"

namespace engine {

class GLProgram;
class GLProgramState;

/// One shared state for each program, for users that set no uniforms of their own.
class GLProgramStateCache {
public:
    static GLProgramStateCache* getInstance();
    static void destroyInstance();

    GLProgramState* getGLProgramState(GLProgram* program);
    /// Drops every state that only the cache holds.
    void removeUnusedGLProgramState();
    void removeAllGLProgramState();

private:
    GLProgramStateCache();
    ~GLProgramStateCache();

    // A state retains its program, so no key dangles.
    std::unordered_map<GLProgram*, RefPtr<GLProgramState>> _states;
};

}  // namespace engine
