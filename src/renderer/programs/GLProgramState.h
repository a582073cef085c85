#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/Ref.h"
#include "base/RefPtr.h"
#include "renderer/programs/GLProgram.h"
#include "renderer/programs/UniformValue.h"
#include "renderer/programs/VertexAttribValue.h"

namespace engine {

class Node;

/// A uniform of a program, by its name or by its location.
struct UniformKey {
    UniformKey(int location) : location(location) {}
    UniformKey(const char* name) : name(name) {}
    UniformKey(const std::string& name) : name(name) {}

    std::string_view name;  // empty where the location is given
    int location = -1;
};

/// A program with the uniform and attribute values of one use: a sprite, a mesh, an effect. It is applied right before
/// the draw.
class GLProgramState : public Ref {
public:
    /// Gives a uniform its value from the node that is drawn. Making one registers it.
    class AutoBindingResolver {
    public:
        AutoBindingResolver();
        virtual ~AutoBindingResolver();
        AutoBindingResolver(const AutoBindingResolver&) = delete;
        AutoBindingResolver& operator=(const AutoBindingResolver&) = delete;

        /// True when it knows the binding: then no other is asked.
        virtual bool resolveAutoBinding(GLProgramState* state, Node* node, const std::string& uniformName,
                                        const std::string& bindingName) = 0;
    };

    /// A state of one's own.
    static GLProgramState* create(GLProgram* program);
    /// The one that all users of the program share: for those who set no uniforms.
    static GLProgramState* getOrCreateWithGLProgram(GLProgram* program);
    /// Null when the program cache doesn't know the key.
    static GLProgramState* getOrCreateWithGLProgramName(const std::string& key);
    /// The shared one for 2D pictures. Those of ETC files keep their alpha apart.
    static GLProgramState* getOrCreateForPictures(bool fromETC);
    /// The program is made from the files once for each set of defines. Null when the shaders can't be read or
    /// compiled.
    static GLProgramState* getOrCreateWithShaders(const std::string& vertexFile, const std::string& fragmentFile,
                                                  const std::string& defines, bool shared = true);
    ~GLProgramState() override;
    /// Everything but the node and the wish to add missing uniforms.
    GLProgramState* clone() const;

    GLProgram* getGLProgram() const { return _program; }
    /// A new program drops all values.
    void setGLProgram(GLProgram* program);

    void apply(const Mat4& modelView);
    /// The program and its built-in uniforms alone.
    void applyGLProgram(const Mat4& modelView);
    void applyAttributes(bool enableArrays = true);
    void applyUniforms();

    // --- Uniforms. One that the program lacks is ignored. ---
    void setUniformInt(const UniformKey& key, int value);
    void setUniformFloat(const UniformKey& key, float value);
    void setUniformVec2(const UniformKey& key, const Vec2& value);
    void setUniformVec3(const UniformKey& key, const Vec3& value);
    void setUniformVec4(const UniformKey& key, const Vec4& value);
    void setUniformMat4(const UniformKey& key, const Mat4& value);
    void setUniformTexture(const UniformKey& key, Texture2D* texture);
    // The array isn't copied: it must outlive every draw.
    void setUniformFloatv(const UniformKey& key, int count, const float* values);
    void setUniformVec2v(const UniformKey& key, int count, const Vec2* values);
    void setUniformVec3v(const UniformKey& key, int count, const Vec3* values);
    void setUniformVec4v(const UniformKey& key, int count, const Vec4* values);
    void setUniformCallback(const UniformKey& key, UniformValue::Callback callback);

    /// Null when the program lacks it. The value stays where it is while the state keeps its program.
    UniformValue* getUniformValue(const UniformKey& key);
    /// Adds the uniform to this state alone when the program lacks it. It is never sent, only copied.
    UniformValue* getOrAddUniformValue(const std::string& name, unsigned type);
    /// While set, the setters by name add what the program lacks: the state is then a plain container of values.
    void setAddsMissingUniforms(bool adds) { _addsMissingUniforms = adds; }
    bool addsMissingUniforms() const { return _addsMissingUniforms; }
    void copyUniformValuesTo(GLProgramState* other) const;

    // --- Vertex attributes ---
    /// Returns the attribute's bit, or 0 when the program lacks it.
    uint32_t setVertexAttribPointer(const std::string& name, int size, unsigned type, bool normalized, int stride,
                                    const void* pointer);
    uint32_t setVertexAttribCallback(const std::string& name, VertexAttribValue::Callback callback);
    VertexAttribValue* getVertexAttribValue(const std::string& name);
    /// The enabled attributes as a mask of GL indices.
    uint32_t getVertexAttribsFlags() const { return _vertexAttribsFlags; }
    size_t getVertexAttribCount() const { return _attributes.size(); }
    int getAttribLocation(const std::string& name) const;

    // --- Uniforms that follow a node ---
    void setParameterAutoBinding(const std::string& uniformName, const std::string& bindingName);
    /// The node isn't retained: who binds it unbinds it with null before it goes.
    void setNodeBinding(Node* node);
    Node* getNodeBinding() const { return _nodeBinding; }

private:
    friend class GLProgramStateCache;

    explicit GLProgramState(GLProgram* program) { init(program); }
    void init(GLProgram* program);
    void applyAutoBinding(const std::string& uniformName, const std::string& bindingName);
    /// The value that a setter fills, or null.
    UniformValue* valueToSet(const UniformKey& key, unsigned type);
    unsigned textureUnit(const std::string& samplerName);
    uint32_t enable(const VertexAttribValue& value);

    RefPtr<GLProgram> _program;
    std::map<std::string, int, std::less<>> _uniformsByName;
    std::unordered_map<int, UniformValue> _uniforms;  // by location; added ones have keys below -1
    std::unordered_map<std::string, Uniform> _addedUniforms;
    std::unordered_map<std::string, VertexAttribValue> _attributes;
    uint32_t _vertexAttribsFlags = 0;
    std::unordered_map<std::string, unsigned> _textureUnits;  // by sampler name
    unsigned _nextTextureUnit = 1;                            // unit 0 is "CC_Texture0"
    bool _addsMissingUniforms = false;
    std::unordered_map<std::string, std::string> _autoBindings;
    Node* _nodeBinding = nullptr;
};

}  // namespace engine
