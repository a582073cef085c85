#include "renderer/programs/GLProgramState.h"

#include <algorithm>
#include <vector>

#include "base/autoreleased.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgramCache.h"
#include "renderer/programs/GLProgramStateCache.h"
#include "renderer/programs/ProgramKey.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

// --- Making a state ---

GLProgramState* GLProgramState::create(GLProgram* program) {
    if (!program) return nullptr;
    return autoreleased(new GLProgramState(program));
}

GLProgramState* GLProgramState::getOrCreateWithGLProgram(GLProgram* program) {
    return program ? GLProgramStateCache::getInstance()->getGLProgramState(program) : nullptr;
}

GLProgramState* GLProgramState::getOrCreateWithGLProgramName(const std::string& key) {
    return getOrCreateWithGLProgram(GLProgramCache::getInstance()->getGLProgram(key));
}

GLProgramState* GLProgramState::getOrCreateForPictures(bool fromETC) {
    return getOrCreateWithGLProgramName(fromETC ? ProgramKey::ETC_POSITION_TEXTURE_COLOR_NO_MVP
                                                : ProgramKey::POSITION_TEXTURE_COLOR_NO_MVP);
}

GLProgramState* GLProgramState::getOrCreateWithShaders(const std::string& vertexFile, const std::string& fragmentFile,
                                                       const std::string& defines, bool shared) {
    const std::string key = vertexFile + "+" + fragmentFile + "+" + defines;
    GLProgramCache* cache = GLProgramCache::getInstance();
    GLProgram* program = cache->getGLProgram(key);
    if (!program) {
        program = GLProgram::createWithFilenames(vertexFile, fragmentFile, defines);
        cache->addGLProgram(program, key);
    }
    return shared ? getOrCreateWithGLProgram(program) : create(program);
}

GLProgramState::~GLProgramState() = default;

void GLProgramState::init(GLProgram* program) {
    _program = program;
    for (const auto& [name, attrib] : program->getVertexAttribs())
        _attributes.emplace(name, VertexAttribValue(&attrib));
    for (const auto& [name, uniform] : program->getUniforms()) {
        if (uniform.location < 0) continue;
        _uniforms.emplace(uniform.location, UniformValue(&uniform));
        _uniformsByName.emplace(name, uniform.location);
    }
}

void GLProgramState::setGLProgram(GLProgram* program) {
    if (!program || program == _program) return;

    _uniforms.clear();
    _uniformsByName.clear();
    _addedUniforms.clear();
    _attributes.clear();
    _vertexAttribsFlags = 0;
    _textureUnits.clear();
    _nextTextureUnit = 1;
    _nodeBinding = nullptr;
    init(program);
}

GLProgramState* GLProgramState::clone() const {
    GLProgramState* copy = create(_program);
    copy->_attributes = _attributes;
    copy->_vertexAttribsFlags = _vertexAttribsFlags;
    copy->_uniformsByName = _uniformsByName;
    copy->_uniforms = _uniforms;
    copy->_addedUniforms = _addedUniforms;
    for (const auto& [name, uniform] : copy->_addedUniforms) copy->getUniformValue(name)->setUniform(&uniform);
    copy->_textureUnits = _textureUnits;
    copy->_nextTextureUnit = _nextTextureUnit;
    copy->_autoBindings = _autoBindings;
    return copy;
}

// --- Before a draw ---

void GLProgramState::apply(const Mat4& modelView) {
    applyGLProgram(modelView);
    applyAttributes();
    applyUniforms();
}

void GLProgramState::applyGLProgram(const Mat4& modelView) {
    _program->use();
    _program->setUniformsForBuiltins(modelView);
}

void GLProgramState::applyAttributes(bool enableArrays) {
    // Without attributes of its own, a state draws with those that the caller has set up.
    if (_vertexAttribsFlags == 0) return;
    if (enableArrays) GLStateCache::enableVertexAttribs(_vertexAttribsFlags);
    for (const auto& [name, value] : _attributes) value.apply();
}

void GLProgramState::applyUniforms() {
    for (const auto& [location, value] : _uniforms) {
        if (location >= 0) value.apply(_program);
    }
}

// --- Uniforms ---

UniformValue* GLProgramState::getUniformValue(const UniformKey& key) {
    int location = key.location;
    if (!key.name.empty()) {
        const auto named = _uniformsByName.find(key.name);
        if (named == _uniformsByName.end()) return nullptr;
        location = named->second;
    }
    const auto found = _uniforms.find(location);
    return found == _uniforms.end() ? nullptr : &found->second;
}

UniformValue* GLProgramState::getOrAddUniformValue(const std::string& name, unsigned type) {
    if (UniformValue* value = getUniformValue(name)) return value;

    // GL's locations start at 0, and -1 stands for none.
    const int key = -2 - static_cast<int>(_addedUniforms.size());
    const Uniform& uniform = _addedUniforms[name] = {-1, 0, type, name};
    _uniformsByName[name] = key;
    return &_uniforms.emplace(key, UniformValue(&uniform)).first->second;
}

UniformValue* GLProgramState::valueToSet(const UniformKey& key, unsigned type) {
    const bool adds = _addsMissingUniforms && !key.name.empty();
    return adds ? getOrAddUniformValue(std::string(key.name), type) : getUniformValue(key);
}

unsigned GLProgramState::textureUnit(const std::string& samplerName) {
    const auto [unit, added] = _textureUnits.try_emplace(samplerName, _nextTextureUnit);
    if (added) ++_nextTextureUnit;
    return unit->second;
}

void GLProgramState::copyUniformValuesTo(GLProgramState* other) const {
    static constexpr unsigned copiedTypes[] = {GL_INT,        GL_FLOAT,      GL_FLOAT_VEC2, GL_FLOAT_VEC3,
                                               GL_FLOAT_VEC4, GL_FLOAT_MAT4, GL_SAMPLER_2D};
    for (const auto& [name, location] : _uniformsByName) {
        const UniformValue& value = _uniforms.at(location);
        const unsigned type = value.getUniform()->type;
        if (value.isCallback() || std::ranges::find(copiedTypes, type) == std::end(copiedTypes)) continue;

        if (type == GL_SAMPLER_2D) {
            other->setUniformTexture(name, value.getTexture());
        } else if (UniformValue* target = other->valueToSet(name, type)) {
            target->copyFrom(value);
        }
    }
}

void GLProgramState::setUniformInt(const UniformKey& key, int value) {
    if (UniformValue* uniform = valueToSet(key, GL_INT)) uniform->setInt(value);
}

void GLProgramState::setUniformFloat(const UniformKey& key, float value) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT)) uniform->setFloat(value);
}

void GLProgramState::setUniformVec2(const UniformKey& key, const Vec2& value) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT_VEC2)) uniform->setVec2(value);
}

void GLProgramState::setUniformVec3(const UniformKey& key, const Vec3& value) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT_VEC3)) uniform->setVec3(value);
}

void GLProgramState::setUniformVec4(const UniformKey& key, const Vec4& value) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT_VEC4)) uniform->setVec4(value);
}

void GLProgramState::setUniformMat4(const UniformKey& key, const Mat4& value) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT_MAT4)) uniform->setMat4(value);
}

void GLProgramState::setUniformTexture(const UniformKey& key, Texture2D* texture) {
    UniformValue* uniform = valueToSet(key, GL_SAMPLER_2D);
    if (uniform) uniform->setTexture(texture, textureUnit(uniform->getUniform()->name));
}

void GLProgramState::setUniformFloatv(const UniformKey& key, int count, const float* values) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT)) uniform->setFloatv(count, values);
}

void GLProgramState::setUniformVec2v(const UniformKey& key, int count, const Vec2* values) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT_VEC2)) uniform->setVec2v(count, values);
}

void GLProgramState::setUniformVec3v(const UniformKey& key, int count, const Vec3* values) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT_VEC3)) uniform->setVec3v(count, values);
}

void GLProgramState::setUniformVec4v(const UniformKey& key, int count, const Vec4* values) {
    if (UniformValue* uniform = valueToSet(key, GL_FLOAT_VEC4)) uniform->setVec4v(count, values);
}

void GLProgramState::setUniformCallback(const UniformKey& key, UniformValue::Callback callback) {
    if (UniformValue* uniform = getUniformValue(key)) uniform->setCallback(std::move(callback));
}

// --- Vertex attributes ---

VertexAttribValue* GLProgramState::getVertexAttribValue(const std::string& name) {
    const auto found = _attributes.find(name);
    return found == _attributes.end() ? nullptr : &found->second;
}

int GLProgramState::getAttribLocation(const std::string& name) const {
    return _program->getAttribLocation(name);
}

uint32_t GLProgramState::setVertexAttribPointer(const std::string& name, int size, unsigned type, bool normalized,
                                                int stride, const void* pointer) {
    VertexAttribValue* value = getVertexAttribValue(name);
    if (!value) return 0;
    value->setPointer(size, type, normalized, stride, pointer);
    return enable(*value);
}

uint32_t GLProgramState::setVertexAttribCallback(const std::string& name, VertexAttribValue::Callback callback) {
    VertexAttribValue* value = getVertexAttribValue(name);
    if (!value) return 0;
    value->setCallback(std::move(callback));
    return enable(*value);
}

uint32_t GLProgramState::enable(const VertexAttribValue& value) {
    const uint32_t bit = 1u << value.getVertexAttrib()->index;
    _vertexAttribsFlags |= bit;
    return bit;
}

// --- Uniforms that follow a node ---

// In the order in which they were made.
static std::vector<GLProgramState::AutoBindingResolver*>& resolvers() {
    static std::vector<GLProgramState::AutoBindingResolver*> list;
    return list;
}

GLProgramState::AutoBindingResolver::AutoBindingResolver() {
    resolvers().push_back(this);
}

GLProgramState::AutoBindingResolver::~AutoBindingResolver() {
    std::erase(resolvers(), this);
}

void GLProgramState::setParameterAutoBinding(const std::string& uniformName, const std::string& bindingName) {
    _autoBindings[uniformName] = bindingName;
    if (_nodeBinding) applyAutoBinding(uniformName, bindingName);
}

void GLProgramState::setNodeBinding(Node* node) {
    _nodeBinding = node;
    if (!node) return;
    for (const auto& [uniformName, bindingName] : _autoBindings) applyAutoBinding(uniformName, bindingName);
}

void GLProgramState::applyAutoBinding(const std::string& uniformName, const std::string& bindingName) {
    for (AutoBindingResolver* resolver : resolvers()) {
        if (resolver->resolveAutoBinding(this, _nodeBinding, uniformName, bindingName)) return;
    }
}

}  // namespace engine
