#include "renderer/programs/GLProgramCache.h"

#include <algorithm>

#include "base/Configuration.h"
#include "base/mainThread.h"
#include "renderer/glCheck.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/builtInShaders.h"

namespace engine {

static GLProgramCache* programCache = nullptr;

GLProgramCache* GLProgramCache::getInstance() {
    if (!programCache) {
        requireMainThread();  // Or the cache would stay without its programs.
        programCache = new GLProgramCache;
        programCache->loadDefaultGLPrograms();
        Configuration::reloadLitShaders = [] {
            if (programCache) programCache->removeNormalPrograms();
        };
    }
    return programCache;
}

void GLProgramCache::destroyInstance() {
    if (programCache) programCache->release();
    programCache = nullptr;
}

GLProgramCache::GLProgramCache() = default;
GLProgramCache::~GLProgramCache() = default;

/// A program that fails stays in the cache and draws nothing; it has said why in the log.
static void build(GLProgram& program, const BuiltInShader& shader) {
    program.initWithByteArrays(shader.vertex.c_str(), shader.fragment.c_str());
    // One text writes the name in small letters.
    program.bindAttribLocation("a_texcoord", GLProgram::SLOT_TEX_COORD);
    program.link();
    program.updateUniforms();
    checkGLError();
}

void GLProgramCache::loadDefaultGLPrograms() {
    for (const BuiltInShader& shader : builtInShaders()) {
        const auto program = RefPtr<GLProgram>::adopt(new GLProgram);
        build(*program, shader);
        _programs.emplace(shader.key, program);
        _builtInPrograms.push_back(program);
    }
}

void GLProgramCache::reloadDefaultGLPrograms() {
    const std::vector<BuiltInShader> shaders = builtInShaders();
    for (size_t i = 0; i < shaders.size(); ++i) {
        _builtInPrograms[i]->reset();
        build(*_builtInPrograms[i], shaders[i]);
    }
}

GLProgram* GLProgramCache::getGLProgram(const std::string& key) const {
    const auto found = _programs.find(key);
    return found == _programs.end() ? nullptr : found->second.get();
}

void GLProgramCache::addGLProgram(GLProgram* program, const std::string& key) {
    _programs[key] = program;
}

void GLProgramCache::removeUnusedGLPrograms() {
    std::erase_if(_programs, [](const auto& entry) { return entry.second && entry.second->getReferenceCount() == 1; });
}

void GLProgramCache::removeNormalPrograms() {
    std::erase_if(_programs, [this](const auto& entry) {
        return entry.first.find("Normal") != std::string::npos && !std::ranges::count(_builtInPrograms, entry.second);
    });
}

}  // namespace engine
