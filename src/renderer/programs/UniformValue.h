#pragma once

#include <functional>

#include "base/RefPtr.h"

namespace engine {

class GLProgram;
class Mat4;
class Texture2D;
class Vec2;
class Vec3;
class Vec4;
struct Uniform;

/// The value that a program state has for one uniform: numbers, a caller's array, a texture, or a function that sends
/// it.
class UniformValue {
public:
    using Callback = std::function<void(GLProgram*, const Uniform*)>;

    UniformValue();
    /// The record must outlive the value.
    explicit UniformValue(const Uniform* uniform);
    UniformValue(const UniformValue& other);
    UniformValue& operator=(const UniformValue& other);
    ~UniformValue();

    void setInt(int value);
    void setFloat(float value);
    void setVec2(const Vec2& value);
    void setVec3(const Vec3& value);
    void setVec4(const Vec4& value);
    void setMat4(const Mat4& value);
    // The array isn't copied: it must outlive every draw, and what it holds then is sent.
    void setFloatv(int count, const float* values);
    void setVec2v(int count, const Vec2* values);
    void setVec3v(int count, const Vec3* values);
    void setVec4v(int count, const Vec4* values);
    void setTexture(Texture2D* texture, unsigned unit);
    void setCallback(Callback callback);
    /// Takes the other's value and stays the value of its own uniform.
    void copyFrom(const UniformValue& other);

    const Uniform* getUniform() const { return _uniform; }
    void setUniform(const Uniform* uniform) { _uniform = uniform; }

    bool isCallback() const { return _kind == Kind::CALLBACK; }
    /// Null for anything but a texture.
    Texture2D* getTexture() const { return _texture; }

    /// Sends the value, read as the type that the program declares.
    void apply(GLProgram* program) const;

private:
    enum class Kind { INT, FLOATS, ARRAY, TEXTURE, CALLBACK };

    void become(Kind kind);
    void setFloats(const float* values, int count);
    void setArray(int count, const float* values);
    void applyTexture(GLProgram* program) const;
    void applyCube(GLProgram* program) const;

    const Uniform* _uniform = nullptr;
    Kind _kind = Kind::FLOATS;
    int _int = 0;  // the number, the array's length or the texture's unit
    float _floats[16] = {};
    const float* _array = nullptr;
    RefPtr<Texture2D> _texture;
    Callback _callback;
};

}  // namespace engine
