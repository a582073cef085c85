#include "renderer/programs/UniformValue.h"

#include <algorithm>

#include "base/log.h"
#include "math/Mat4.h"
#include "math/Vec2.h"
#include "math/Vec3.h"
#include "math/Vec4.h"
#include "renderer/GLStateCache.h"
#include "renderer/gl.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/textures/TextureCube.h"

namespace engine {

// Arrays of vectors go to GL as they are.
static_assert(sizeof(Vec2) == 8 && sizeof(Vec3) == 12 && sizeof(Vec4) == 16);

UniformValue::UniformValue() = default;
UniformValue::UniformValue(const Uniform* uniform) : _uniform(uniform) {}
UniformValue::UniformValue(const UniformValue& other) = default;
UniformValue& UniformValue::operator=(const UniformValue& other) = default;
UniformValue::~UniformValue() = default;

void UniformValue::become(Kind kind) {
    _kind = kind;
    _texture = nullptr;
    _callback = nullptr;
}

void UniformValue::setInt(int value) {
    become(Kind::INT);
    _int = value;
}

void UniformValue::setFloat(float value) {
    setFloats(&value, 1);
}

void UniformValue::setVec2(const Vec2& value) {
    setFloats(&value.x, 2);
}

void UniformValue::setVec3(const Vec3& value) {
    setFloats(&value.x, 3);
}

void UniformValue::setVec4(const Vec4& value) {
    setFloats(&value.x, 4);
}

void UniformValue::setMat4(const Mat4& value) {
    setFloats(value.m, 16);
}

void UniformValue::setFloats(const float* values, int count) {
    become(Kind::FLOATS);
    std::copy_n(values, count, _floats);
}

void UniformValue::setFloatv(int count, const float* values) {
    setArray(count, values);
}

void UniformValue::setVec2v(int count, const Vec2* values) {
    setArray(count, &values->x);
}

void UniformValue::setVec3v(int count, const Vec3* values) {
    setArray(count, &values->x);
}

void UniformValue::setVec4v(int count, const Vec4* values) {
    setArray(count, &values->x);
}

void UniformValue::setArray(int count, const float* values) {
    become(Kind::ARRAY);
    _int = count;
    _array = values;
}

void UniformValue::setTexture(Texture2D* texture, unsigned unit) {
    _kind = Kind::TEXTURE;
    _int = static_cast<int>(unit);
    _texture = texture;
}

void UniformValue::setCallback(Callback callback) {
    _kind = Kind::CALLBACK;
    _callback = std::move(callback);
}

void UniformValue::copyFrom(const UniformValue& other) {
    const Uniform* uniform = _uniform;
    *this = other;
    _uniform = uniform;
}

void UniformValue::apply(GLProgram* program) const {
    const int location = _uniform->location;
    if (_kind == Kind::CALLBACK) return _callback(program, _uniform);

    if (_kind == Kind::ARRAY) {
        switch (_uniform->type) {
            case GL_FLOAT:
                return program->setUniformLocationWith1fv(location, _array, _int);
            case GL_FLOAT_VEC2:
                return program->setUniformLocationWith2fv(location, _array, _int);
            case GL_FLOAT_VEC3:
                return program->setUniformLocationWith3fv(location, _array, _int);
            case GL_FLOAT_VEC4:
                return program->setUniformLocationWith4fv(location, _array, _int);
        }
        return;
    }
    switch (_uniform->type) {
        case GL_INT:
            return program->setUniformLocationWith1i(location, _kind == Kind::INT ? _int : int(_floats[0]));
        case GL_FLOAT:
            return program->setUniformLocationWith1f(location, _kind == Kind::INT ? _int : _floats[0]);
        case GL_FLOAT_VEC2:
            return program->setUniformLocationWith2fv(location, _floats, 1);
        case GL_FLOAT_VEC3:
            return program->setUniformLocationWith3fv(location, _floats, 1);
        case GL_FLOAT_VEC4:
            return program->setUniformLocationWith4fv(location, _floats, 1);
        case GL_FLOAT_MAT4:
            return program->setUniformLocationWithMatrix4fv(location, _floats, 1);
        case GL_SAMPLER_2D:
        case GL_SAMPLER_2D_SHADOW:
            return applyTexture(program);
        case GL_SAMPLER_CUBE:
            return applyCube(program);
    }
}

static void logMissingTexture(const Uniform& sampler) {
    logDebugError("ERROR:shader have not set texture uniform:%s!", sampler.name.c_str());
}

void UniformValue::applyTexture(GLProgram* program) const {
    program->setUniformLocationWith1i(_uniform->location, _kind == Kind::TEXTURE ? _int : 0);
    if (!_texture) return logMissingTexture(*_uniform);
    // The name is read now: a texture may have been loaded anew.
    GLStateCache::bindTexture2DN(_int, _texture->getName());
}

void UniformValue::applyCube(GLProgram* program) const {
    // GL refuses the whole draw when a cube sampler shares its unit with a flat one, as with "CC_Texture0".
    constexpr int spareUnit = 15;
    const auto* cube = dynamic_cast<const TextureCube*>(_texture.get());
    program->setUniformLocationWith1i(_uniform->location, cube ? _int : spareUnit);
    if (!cube) return logMissingTexture(*_uniform);
    GLStateCache::bindTextureN(_int, cube->getCubeName(), GL_TEXTURE_CUBE_MAP);
}

}  // namespace engine
