#include "renderer/programs/GLProgram.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <iterator>

#include "base/StringUtils.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "files/FileUtils.h"
#include "math/Mat4.h"
#include "renderer/GLStateCache.h"
#include "renderer/SceneView.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

namespace engine {

// Stands before every shader.
static constexpr char builtInDeclarations[] = R"(uniform mat4 CC_PMatrix;
uniform mat4 CC_MVMatrix;
uniform mat4 CC_MVPMatrix;
uniform mat3 CC_NormalMatrix;
uniform mat4 CC_CameraViewMatrix;
uniform vec4 CC_Time;
uniform vec4 CC_SinTime;
uniform vec4 CC_CosTime;
uniform vec4 CC_Random01;
uniform sampler2D CC_Texture0;
uniform sampler2D CC_Texture1;
uniform sampler2D CC_Texture2;
uniform sampler2D CC_Texture3;
//CC INCLUDES END

)";

// In the order of GLProgram::BuiltIn.
static constexpr const char* builtInNames[] = {
    "CC_PMatrix", "CC_MVMatrix", "CC_MVPMatrix", "CC_NormalMatrix", "CC_CameraViewMatrix", "CC_Time",     "CC_SinTime",
    "CC_CosTime", "CC_Random01", "CC_Texture0",  "CC_Texture1",     "CC_Texture2",         "CC_Texture3",
};

/// "A;B 2" becomes a line "#define A" and a line "#define B 2".
static std::string defineLines(const std::string& defines) {
    if (defines.empty()) return {};
    std::string lines;
    for (size_t begin = 0; begin < defines.size();) {
        const size_t end = std::min(defines.find(';', begin), defines.size());
        if (end > begin) lines += "\n#define " + defines.substr(begin, end - begin);
        begin = end + 1;
    }
    return lines + "\n";
}

template <typename GetParameter, typename GetLog>
static std::string infoLog(unsigned object, GetParameter getParameter, GetLog getLog) {
    int length = 0;
    getParameter(object, GL_INFO_LOG_LENGTH, &length);
    if (length <= 0) return {};
    std::string text(length, '\0');
    getLog(object, length, &length, text.data());
    text.resize(length);
    return text;
}

// --- Making a program ---

static GLProgram* finish(GLProgram* program, bool initialised) {
    if (!initialised || !program->link()) {
        program->release();
        return nullptr;
    }
    program->updateUniforms();
    program->autorelease();
    return program;
}

GLProgram* GLProgram::createWithByteArrays(const char* vertexSource, const char* fragmentSource,
                                           const std::string& defines) {
    auto* program = new GLProgram;
    return finish(program, program->initWithByteArrays(vertexSource, fragmentSource, defines));
}

GLProgram* GLProgram::createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile,
                                          const std::string& defines) {
    auto* program = new GLProgram;
    program = finish(program, program->initWithFilenames(vertexFile, fragmentFile, defines));
    // GL's own messages name no file, and a missing one is an empty text to it.
    if (!program) logError("ERROR:No program from the files %s and %s", vertexFile.c_str(), fragmentFile.c_str());
    return program;
}

GLProgram::GLProgram() {
    std::fill(std::begin(_builtIns), std::end(_builtIns), -1);
}

GLProgram::~GLProgram() {
    deleteShaders();
    if (_program) GLStateCache::deleteProgram(_program);
}

bool GLProgram::initWithByteArrays(const char* vertexSource, const char* fragmentSource, const std::string& defines) {
    requireMainThread();
    _program = glCreateProgram();
    checkGLError();

    const std::string header = defineLines(defines);
    if (vertexSource && !compileShader(_vertexShader, GL_VERTEX_SHADER, vertexSource, header)) {
        logError("engine: ERROR: Failed to compile vertex shader");
        return false;
    }
    if (fragmentSource && !compileShader(_fragmentShader, GL_FRAGMENT_SHADER, fragmentSource, header)) {
        logError("engine: ERROR: Failed to compile fragment shader");
        return false;
    }
    if (_vertexShader) glAttachShader(_program, _vertexShader);
    if (_fragmentShader) glAttachShader(_program, _fragmentShader);
    checkGLError();
    return true;
}

bool GLProgram::initWithFilenames(const std::string& vertexFile, const std::string& fragmentFile,
                                  const std::string& defines) {
    FileUtils* files = FileUtils::getInstance();
    return initWithByteArrays(files->getStringFromFile(vertexFile).c_str(),
                              files->getStringFromFile(fragmentFile).c_str(), defines);
}

bool GLProgram::compileShader(unsigned& shader, unsigned type, const char* source, const std::string& defines) {
    const char* const texts[] = {builtInDeclarations, defines.c_str(), source};
    shader = glCreateShader(type);
    glShaderSource(shader, std::size(texts), texts, nullptr);
    glCompileShader(shader);

    int compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return true;

    logDebugError("Engine: ERROR: Failed to compile shader:\n%s%s%s", texts[0], texts[1], texts[2]);
    logError("Engine: %s", infoLog(shader, glGetShaderiv, glGetShaderInfoLog).c_str());
    GetGLErrorAndFormatPrint("OpenGL error 0x%04X: shader compile error.", 0u);
    return false;
}

void GLProgram::deleteShaders() {
    for (unsigned* shader : {&_vertexShader, &_fragmentShader}) {
        if (*shader) glDeleteShader(*shader);
        *shader = 0;
    }
}

void GLProgram::bindPredefinedVertexAttribs() const {
    // The others have a slot only where a program gives them one itself.
    for (unsigned slot : {SLOT_POSITION, SLOT_COLOR, SLOT_TEX_COORD, SLOT_TEX_COORD1, SLOT_TEX_COORD2, SLOT_TEX_COORD3,
                          SLOT_NORMAL, SLOT_INSTANCE_MATRIX, SLOT_BONE_OFFSET}) {
        glBindAttribLocation(_program, slot, slotNames[slot]);
    }
}

void GLProgram::bindAttribLocation(const std::string& name, unsigned index) const {
    glBindAttribLocation(_program, index, name.c_str());
}

bool GLProgram::link() {
    if (!_program) return false;

    bindPredefinedVertexAttribs();
    glLinkProgram(_program);
    _sentValues.clear();  // linking sets every uniform to 0

    int linked = GL_FALSE;
    glGetProgramiv(_program, GL_LINK_STATUS, &linked);
    if (!linked) {
        GetGLErrorAndFormatPrint("OpenGL error 0x%04X: Failed to link program: %i\ninfo:%s", 0u, int(_program),
                                 getProgramLog().c_str());
        GLStateCache::deleteProgram(_program);
        _program = 0;
        return false;
    }
    parseVertexAttribs();
    parseUniforms();
    deleteShaders();
    return true;
}

void GLProgram::parseVertexAttribs() {
    int count = 0, nameLength = 0;
    glGetProgramiv(_program, GL_ACTIVE_ATTRIBUTES, &count);
    glGetProgramiv(_program, GL_ACTIVE_ATTRIBUTE_MAX_LENGTH, &nameLength);
    if (count <= 0) {
        logDebug("parseVertexAttribs: Error linking shader program: '%s'\n", getProgramLog().c_str());
        return;
    }
    std::vector<char> name(nameLength + 1);
    for (int i = 0; i < count; ++i) {
        VertexAttrib attrib;
        glGetActiveAttrib(_program, i, nameLength, nullptr, &attrib.size, &attrib.type, name.data());
        const int index = glGetAttribLocation(_program, name.data());
        if (index < 0) continue;  // GL's own, such as gl_Vertex
        attrib.index = index;
        attrib.name = name.data();
        _vertexAttribs[attrib.name] = attrib;
    }
}

void GLProgram::parseUniforms() {
    int count = 0, nameLength = 0;
    glGetProgramiv(_program, GL_ACTIVE_UNIFORMS, &count);
    glGetProgramiv(_program, GL_ACTIVE_UNIFORM_MAX_LENGTH, &nameLength);
    if (count <= 0) {
        logDebug("parseUniforms: Error linking shader program: '%s'\n", getProgramLog().c_str());
        return;
    }
    std::vector<char> name(nameLength + 1);
    for (int i = 0; i < count; ++i) {
        Uniform uniform;
        glGetActiveUniform(_program, i, nameLength, nullptr, &uniform.size, &uniform.type, name.data());
        uniform.name = name.data();
        if (uniform.name.starts_with("CC_")) continue;

        if (uniform.name.ends_with(']')) uniform.name.resize(uniform.name.rfind('['));
        uniform.location = glGetUniformLocation(_program, uniform.name.c_str());
        if (const unsigned error = glGetError()) {
            GetGLErrorAndFormatPrint("Error: 0x%x  uniformName: %s", error, uniform.name.c_str());
        }
        _uniforms[uniform.name] = uniform;
    }
}

void GLProgram::updateUniforms() {
    if (!_program) return;

    for (int i = 0; i < BUILT_IN_COUNT; ++i) _builtIns[i] = glGetUniformLocation(_program, builtInNames[i]);
    use();
    for (int unit = 0; unit < 4; ++unit) setUniformLocationWith1i(_builtIns[TEXTURE0 + unit], unit);
}

void GLProgram::reset() {
    _program = _vertexShader = _fragmentShader = 0;
    std::fill(std::begin(_builtIns), std::end(_builtIns), -1);
    _sentValues.clear();
}

// --- What it knows ---

std::string GLProgram::getDescription() const {
    return StringUtils::format("<GLProgram = %08zX | Program = %i, VertexShader = %i, FragmentShader = %i>",
                               reinterpret_cast<size_t>(this), int(_program), int(_vertexShader), int(_fragmentShader));
}

std::string GLProgram::getVertexShaderLog() const {
    return infoLog(_vertexShader, glGetShaderiv, glGetShaderInfoLog);
}

std::string GLProgram::getFragmentShaderLog() const {
    return infoLog(_fragmentShader, glGetShaderiv, glGetShaderInfoLog);
}

std::string GLProgram::getProgramLog() const {
    return infoLog(_program, glGetProgramiv, glGetProgramInfoLog);
}

const Uniform* GLProgram::getUniform(const std::string& name) const {
    const auto found = _uniforms.find(name);
    return found == _uniforms.end() ? nullptr : &found->second;
}

const VertexAttrib* GLProgram::getVertexAttrib(const std::string& name) const {
    const auto found = _vertexAttribs.find(name);
    return found == _vertexAttribs.end() ? nullptr : &found->second;
}

int GLProgram::getUniformLocation(const std::string& name) const {
    return _program ? glGetUniformLocation(_program, name.c_str()) : -1;
}

int GLProgram::getAttribLocation(const std::string& name) const {
    return _program ? glGetAttribLocation(_program, name.c_str()) : -1;
}

// --- Before a draw ---

void GLProgram::use() {
    GLStateCache::useProgram(_program);
}

void GLProgram::setUniformsForBuiltins() {
    setUniformsForBuiltins(sceneView.modelView());
}

void GLProgram::setUniformsForBuiltins(const Mat4& modelView) {
    if (uses(P_MATRIX)) setUniformLocationWithMatrix4fv(_builtIns[P_MATRIX], sceneView.projection().m, 1);
    if (uses(MV_MATRIX)) setUniformLocationWithMatrix4fv(_builtIns[MV_MATRIX], modelView.m, 1);
    if (uses(MVP_MATRIX)) {
        Mat4 product;
        Mat4::multiply(sceneView.projection(), modelView, &product);
        setUniformLocationWithMatrix4fv(_builtIns[MVP_MATRIX], product.m, 1);
    }
    if (uses(CAMERA_VIEW_MATRIX)) {
        if (const Mat4* view = sceneView.cameraView()) {
            setUniformLocationWithMatrix4fv(_builtIns[CAMERA_VIEW_MATRIX], view->m, 1);
        }
    }
    if (uses(NORMAL_MATRIX)) {
        Mat4 normal = modelView;
        normal.m[12] = normal.m[13] = normal.m[14] = 0;
        normal.inverse();
        normal.transpose();
        const float* m = normal.m;
        const float values[] = {m[0], m[1], m[2], m[4], m[5], m[6], m[8], m[9], m[10]};
        setUniformLocationWithMatrix3fv(_builtIns[NORMAL_MATRIX], values, 1);
    }
    if (uses(TIME) || uses(SIN_TIME) || uses(COS_TIME)) {
        // Kept small, or the shaders' sines would grow coarse.
        const float t = std::fmod(sceneView.runningTime(), 3600.0f);
        setUniformLocationWith4f(_builtIns[TIME], t / 10, t, t * 2, t * 4);
        setUniformLocationWith4f(_builtIns[SIN_TIME], t / 8, t / 4, t / 2, std::sin(t));
        setUniformLocationWith4f(_builtIns[COS_TIME], t / 8, t / 4, t / 2, std::cos(t));
    }
    if (uses(RANDOM01)) {
        // As many bits as a float holds, so that the largest stays below 1.
        float numbers[4];
        for (float& number : numbers) number = static_cast<float>(rand() >> 7) * 0x1p-24f;
        setUniformLocationWith4fv(_builtIns[RANDOM01], numbers, 1);
    }
}

bool GLProgram::updateUniformLocation(int location, const void* data, size_t size) {
    if (location < 0 || size == 0) return false;

    if (size_t(location) >= _sentValues.size()) _sentValues.resize(location + 1);
    SentValue& sent = _sentValues[location];
    if (sent.size >= size && memcmp(sent.bytes.get(), data, size) == 0) return false;
    if (sent.size < size) {
        sent.bytes = std::make_unique<uint8_t[]>(size);
        sent.size = size;
    }
    memcpy(sent.bytes.get(), data, size);
    // GL sets uniforms of the current program alone.
    use();
    return true;
}

void GLProgram::send(int location, const int* values, int numbers, unsigned count) {
    static constexpr decltype(&glUniform1iv) senders[] = {glUniform1iv, glUniform2iv, glUniform3iv, glUniform4iv};
    if (!updateUniformLocation(location, values, sizeof(int) * numbers * count)) return;
    senders[numbers - 1](location, static_cast<int>(count), values);
}

void GLProgram::send(int location, const float* values, int numbers, unsigned count) {
    static constexpr decltype(&glUniform1fv) senders[] = {glUniform1fv, glUniform2fv, glUniform3fv, glUniform4fv};
    if (!updateUniformLocation(location, values, sizeof(float) * numbers * count)) return;
    senders[numbers - 1](location, static_cast<int>(count), values);
}

void GLProgram::sendMatrices(int location, const float* values, int side, unsigned count) {
    static constexpr decltype(&glUniformMatrix2fv) senders[] = {glUniformMatrix2fv, glUniformMatrix3fv,
                                                                glUniformMatrix4fv};
    if (!updateUniformLocation(location, values, sizeof(float) * side * side * count)) return;
    senders[side - 2](location, static_cast<int>(count), GL_FALSE, values);
}

}  // namespace engine
