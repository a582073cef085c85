#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Ref.h"

namespace engine {

class Mat4;

/// What GL reports of an active uniform.
struct Uniform {
    int location = -1;
    int size = 0;  // array length
    unsigned type = 0;
    std::string name;  // an array's without "[0]"
};

/// What GL reports of an active vertex attribute.
struct VertexAttrib {
    unsigned index = 0;
    int size = 0;
    unsigned type = 0;
    std::string name;
};

/// A linked shader program. It feeds the engine's own uniforms ("CC_...") before a draw and keeps the last value sent
/// to every location, so that only changes reach GL.
class GLProgram : public Ref {
public:
    /// Each vertex attribute has the same GL index in every program.
    enum Slot : unsigned {
        SLOT_POSITION,
        SLOT_COLOR,
        SLOT_TEX_COORD,
        SLOT_TEX_COORD1,
        SLOT_TEX_COORD2,
        SLOT_TEX_COORD3,
        SLOT_NORMAL,
        SLOT_BLEND_WEIGHT,
        SLOT_BLEND_INDEX,
        SLOT_TANGENT,
        SLOT_BINORMAL,
        SLOT_BONE_OFFSET,
        SLOT_INSTANCE_MATRIX,  // a mat4: takes the three slots after it too
        SLOT_COUNT,
    };
    /// For GLStateCache::enableVertexAttribs.
    enum Mask : uint32_t {
        MASK_POSITION = 1 << SLOT_POSITION,
        MASK_COLOR = 1 << SLOT_COLOR,
        MASK_TEX_COORD = 1 << SLOT_TEX_COORD,
        MASK_POSITION_COLOR_TEX_COORD = MASK_POSITION | MASK_COLOR | MASK_TEX_COORD,
    };
    static constexpr const char* slotNames[SLOT_COUNT] = {
        "a_position",    "a_color",      "a_texCoord", "a_texCoord1", "a_texCoord2",  "a_texCoord3",      "a_normal",
        "a_blendWeight", "a_blendIndex", "a_tangent",  "a_binormal",  "a_BoneOffset", "a_instanceMatrix",
    };

    /// The defines are items separated by ';', each a name or a name, a blank and a value. Null when a shader doesn't
    /// compile or the program doesn't link.
    static GLProgram* createWithByteArrays(const char* vertexSource, const char* fragmentSource,
                                           const std::string& defines = {});
    static GLProgram* createWithFilenames(const std::string& vertexFile, const std::string& fragmentFile,
                                          const std::string& defines = {});

    // A program made by hand goes through these in order: init, bindAttribLocation, link, updateUniforms.
    GLProgram();
    ~GLProgram() override;
    bool initWithByteArrays(const char* vertexSource, const char* fragmentSource, const std::string& defines = {});
    bool initWithFilenames(const std::string& vertexFile, const std::string& fragmentFile,
                           const std::string& defines = {});
    void bindAttribLocation(const std::string& name, unsigned index) const;
    bool link();
    /// Finds the built-in uniforms and gives the built-in samplers their units.
    void updateUniforms();
    /// Forgets the GL names without deleting them, as after the loss of the context. The program can then be made anew.
    void reset();

    void use();
    /// Takes the model-view matrix on top of the Director's stack.
    void setUniformsForBuiltins();
    void setUniformsForBuiltins(const Mat4& modelView);

    /// 0 when there is none.
    unsigned getProgram() const { return _program; }
    std::string getDescription() const;
    std::string getVertexShaderLog() const;
    std::string getFragmentShaderLog() const;
    std::string getProgramLog() const;

    /// Null for an unknown name. The record lives as long as the program.
    const Uniform* getUniform(const std::string& name) const;
    const VertexAttrib* getVertexAttrib(const std::string& name) const;
    const std::unordered_map<std::string, Uniform>& getUniforms() const { return _uniforms; }
    const std::unordered_map<std::string, VertexAttrib>& getVertexAttribs() const { return _vertexAttribs; }
    // These ask GL; -1 for an unknown name.
    int getUniformLocation(const std::string& name) const;
    int getAttribLocation(const std::string& name) const;

    // Setters by location. They make the program current when they have something to send.
    void setUniformLocationWith1i(int location, int x) { sendOne<int>(location, {x}); }
    void setUniformLocationWith2i(int location, int x, int y) { sendOne<int>(location, {x, y}); }
    void setUniformLocationWith3i(int location, int x, int y, int z) { sendOne<int>(location, {x, y, z}); }
    void setUniformLocationWith4i(int location, int x, int y, int z, int w) { sendOne<int>(location, {x, y, z, w}); }
    void setUniformLocationWith2iv(int location, const int* data, unsigned count) { send(location, data, 2, count); }
    void setUniformLocationWith3iv(int location, const int* data, unsigned count) { send(location, data, 3, count); }
    void setUniformLocationWith4iv(int location, const int* data, unsigned count) { send(location, data, 4, count); }
    void setUniformLocationWith1f(int location, float x) { sendOne<float>(location, {x}); }
    void setUniformLocationWith2f(int location, float x, float y) { sendOne<float>(location, {x, y}); }
    void setUniformLocationWith3f(int location, float x, float y, float z) { sendOne<float>(location, {x, y, z}); }
    void setUniformLocationWith4f(int location, float x, float y, float z, float w) {
        sendOne<float>(location, {x, y, z, w});
    }
    void setUniformLocationWith1fv(int location, const float* data, unsigned count) { send(location, data, 1, count); }
    void setUniformLocationWith2fv(int location, const float* data, unsigned count) { send(location, data, 2, count); }
    void setUniformLocationWith3fv(int location, const float* data, unsigned count) { send(location, data, 3, count); }
    void setUniformLocationWith4fv(int location, const float* data, unsigned count) { send(location, data, 4, count); }
    void setUniformLocationWithMatrix2fv(int location, const float* values, unsigned count) {
        sendMatrices(location, values, 2, count);
    }
    void setUniformLocationWithMatrix3fv(int location, const float* values, unsigned count) {
        sendMatrices(location, values, 3, count);
    }
    void setUniformLocationWithMatrix4fv(int location, const float* values, unsigned count) {
        sendMatrices(location, values, 4, count);
    }

private:
    enum BuiltIn {
        P_MATRIX,
        MV_MATRIX,
        MVP_MATRIX,
        NORMAL_MATRIX,
        CAMERA_VIEW_MATRIX,
        TIME,
        SIN_TIME,
        COS_TIME,
        RANDOM01,
        TEXTURE0,
        TEXTURE1,
        TEXTURE2,
        TEXTURE3,
        BUILT_IN_COUNT,
    };
    struct SentValue {
        std::unique_ptr<uint8_t[]> bytes;
        size_t size = 0;
    };

    bool compileShader(unsigned& shader, unsigned type, const char* source, const std::string& defines);
    void bindPredefinedVertexAttribs() const;
    void parseVertexAttribs();
    void parseUniforms();
    /// True, with the program made current, when the value differs from the one sent last.
    bool updateUniformLocation(int location, const void* data, size_t size);
    /// Vectors of so many numbers.
    void send(int location, const int* values, int numbers, unsigned count);
    void send(int location, const float* values, int numbers, unsigned count);
    void sendMatrices(int location, const float* values, int side, unsigned count);
    template <typename T, int N>
    void sendOne(int location, const T (&values)[N]) {
        send(location, values, N, 1);
    }
    bool uses(BuiltIn uniform) const { return _builtIns[uniform] >= 0; }
    void deleteShaders();

    unsigned _program = 0;
    unsigned _vertexShader = 0;
    unsigned _fragmentShader = 0;
    int _builtIns[BUILT_IN_COUNT];  // locations, -1 where the program doesn't use it
    std::unordered_map<std::string, Uniform> _uniforms;
    std::unordered_map<std::string, VertexAttrib> _vertexAttribs;
    std::vector<SentValue> _sentValues;  // by location
};

}  // namespace engine
