#include "base/log.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/programs/GLProgramStateCache.h"
#include "renderer/textures/Texture2D.h"
#include "script/ScriptType.h"
#include "script/guarded.h"
#include "script/scriptErrors.h"

namespace engine {

extern ScriptType cShaderState;

inline constexpr char noText = '\0';
using OptText = Opt<const char*, &noText>;

/// A state that no program stands behind: it takes any uniform, for others to copy.
static GLProgramState* createUniformHolder() {
    const auto program = RefPtr<GLProgram>::adopt(new GLProgram);
    GLProgramState* state = GLProgramState::create(program);
    if (state) state->setAddsMissingUniforms(true);
    return state;
}

static GLProgramState* createFromFiles(const std::string& vertexFile, const std::string& fragmentFile, bool cacheShader,
                                       bool cacheState, const std::string& defines) {
    if (cacheShader) return GLProgramState::getOrCreateWithShaders(vertexFile, fragmentFile, defines, cacheState);
    GLProgram* program = GLProgram::createWithFilenames(vertexFile, fragmentFile, defines);
    return program ? GLProgramState::create(program) : nullptr;
}

static GLProgramState* checkMade(GLProgramState* state) {
    if (!state) logError("ERROR:CShaderState create failed!");
    return state;
}

static GLProgramState* createState(const std::string& vertexFile, const std::string& fragmentFile, bool cacheShader,
                                   bool cacheState, const std::string& defines) {
    if (vertexFile.empty() && fragmentFile.empty()) return checkMade(createUniformHolder());
    return checkMade(createFromFiles(vertexFile, fragmentFile, cacheShader, cacheState, defines));
}

/// The program that has the key; without one it is compiled from the source.
static GLProgram* cachedProgram(const char* vertexSource, const char* fragmentSource, const char* defines,
                                const char* key) {
    GLProgramCache* cache = GLProgramCache::getInstance();
    if (GLProgram* known = cache->getGLProgram(key)) return known;
    GLProgram* program = GLProgram::createWithByteArrays(vertexSource, fragmentSource, defines);
    if (program) cache->addGLProgram(program, key);
    return program;
}

static PyObject* createFromSource(PyObject*, PyObject* arguments, PyObject* keywords) {
    static const char* names[] = {"", "", "cacheShader", "cacheState", "compileDefines", "cacheKey", nullptr};
    const char *vertexSource, *fragmentSource, *defines = "", *key = nullptr;
    unsigned char cacheShader = 0, cacheState = 0;
    if (!PyArg_ParseTupleAndKeywords(arguments, keywords, "ss|BBss", const_cast<char**>(names), &vertexSource,
                                     &fragmentSource, &cacheShader, &cacheState, &defines, &key)) {
        ReportPyError();
        PyErr_SetString(PyExc_Exception, "ShaderState");
        return nullptr;
    }
    if (!*vertexSource || !*fragmentSource) Py_RETURN_NONE;
    if (cacheShader && !key) {
        PyErr_SetString(PyExc_ValueError, "cacheShader needs a cacheKey");
        return nullptr;
    }
    GLProgram* program = cacheShader ? cachedProgram(vertexSource, fragmentSource, defines, key)
                                     : GLProgram::createWithByteArrays(vertexSource, fragmentSource, defines);
    const bool isShared = cacheShader && cacheState;
    GLProgramState* state = checkMade(!program   ? nullptr
                                      : isShared ? GLProgramStateCache::getInstance()->getGLProgramState(program)
                                                 : GLProgramState::create(program));
    if (!state) Py_RETURN_NONE;
    PyObject* wrapper = NewWrapperObject(cShaderState.python, true);
    if (wrapper) reinterpret_cast<PyWrapper*>(wrapper)->link(state);
    return wrapper;
}

static constexpr ScriptMethod stateMethods[] = {
    method<"GLProgramState", "SetUniformInt",
           [](GLProgramState& state, const std::string& name, int value) { state.setUniformInt(name, value); }>(
        "SetUniformInt(name, value)"),
    method<"GLProgramState", "SetUniformFloat",
           [](GLProgramState& state, const std::string& name, float value) { state.setUniformFloat(name, value); }>(
        "SetUniformFloat(name, value)"),
    method<"GLProgramState", "SetUniformVec2",
           [](GLProgramState& state, const std::string& name, Vec2 value) { state.setUniformVec2(name, value); }>(
        "SetUniformVec2(name, x, y)"),
    method<"GLProgramState", "SetUniformVec3",
           [](GLProgramState& state, const std::string& name, Vec3 value) { state.setUniformVec3(name, value); }>(
        "SetUniformVec3(name, x, y, z)"),
    method<"GLProgramState", "SetUniformVec4",
           [](GLProgramState& state, const std::string& name, Vec4 value) { state.setUniformVec4(name, value); }>(
        "SetUniformVec4(name, x, y, z, w)"),
    method<"GLProgramState", "SetUniformMatrix",
           [](GLProgramState& state, const std::string& name, const Grouped<Mat4>& value) {
               state.setUniformMat4(name, value);
           }>("SetUniformMatrix(name, numbers)"),
    method<"GLProgramState", "SetUniformTexture",
           [](GLProgramState& state, const std::string& name, Texture2D* texture) {
               if (texture) state.setUniformTexture(name, texture);
           }>("SetUniformTexture(name, texture)"),
    plainFunction("CreateFromSource(vertex, fragment, cacheShader=0, cacheState=0, compileDefines='', cacheKey=None)",
                  guarded<createFromSource>),
};

ScriptType cShaderState{
    .name = "CShaderState",
    .wraps = &scriptTypeOf<GLProgramState>,
    .methods = stateMethods,
    .creator = creator<[](OptText vertexFile, OptText fragmentFile, Opt<bool> cacheShader, Opt<bool> cacheState,
                          OptText defines) {
        return createState(vertexFile.value, fragmentFile.value, cacheShader, cacheState, defines.value);
    }>("vertFile", "fragFile", "cacheShader", "cacheState", "compileDefines"),
    .creationError = "ShaderState",
    .entrusted = true,
};

}  // namespace engine
