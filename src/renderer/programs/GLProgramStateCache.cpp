#include "renderer/programs/GLProgramStateCache.h"

#include "renderer/programs/GLProgramState.h"

namespace engine {

static GLProgramStateCache* programStateCache = nullptr;

GLProgramStateCache::GLProgramStateCache() = default;
GLProgramStateCache::~GLProgramStateCache() = default;

GLProgramStateCache* GLProgramStateCache::getInstance() {
    if (!programStateCache) programStateCache = new GLProgramStateCache;
    return programStateCache;
}

void GLProgramStateCache::destroyInstance() {
    delete programStateCache;
    programStateCache = nullptr;
}

GLProgramState* GLProgramStateCache::getGLProgramState(GLProgram* program) {
    RefPtr<GLProgramState>& state = _states[program];
    if (!state) state = RefPtr<GLProgramState>::adopt(new GLProgramState(program));
    return state;
}

void GLProgramStateCache::removeUnusedGLProgramState() {
    std::erase_if(_states, [](const auto& entry) { return entry.second->getReferenceCount() == 1; });
}

void GLProgramStateCache::removeAllGLProgramState() {
    _states.clear();
}

}  // namespace engine
