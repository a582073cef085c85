#include "renderer/programs/GLProgramStateCache.h"

#include "renderer/programs/GLProgramState.h"

namespace engine {

static GLProgramStateCache* instance = nullptr;

GLProgramStateCache::GLProgramStateCache() = default;
GLProgramStateCache::~GLProgramStateCache() = default;

GLProgramStateCache* GLProgramStateCache::getInstance() {
    if (!instance) instance = new GLProgramStateCache;
    return instance;
}

void GLProgramStateCache::destroyInstance() {
    delete instance;
    instance = nullptr;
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
