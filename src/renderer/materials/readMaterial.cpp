#include "renderer/materials/readMaterial.h"

#include "files/Properties.h"
#include "files/lowerCase.h"
#include "math/Mat4.h"
#include "math/Vec2.h"
#include "math/Vec4.h"
#include "renderer/gl.h"
#include "renderer/glWords.h"
#include "renderer/materials/Material.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/TextureCache.h"

namespace engine {

static constexpr GLWord wraps[] = {{"REPEAT", GL_REPEAT}, {"CLAMP_TO_EDGE", GL_CLAMP_TO_EDGE}};
static constexpr GLWord magFilters[] = {{"NEAREST", GL_NEAREST}, {"LINEAR", GL_LINEAR}};
static constexpr GLWord minFilters[] = {
    {"NEAREST", GL_NEAREST},
    {"LINEAR", GL_LINEAR},
    {"NEAREST_MIPMAP_NEAREST", GL_NEAREST_MIPMAP_NEAREST},
    {"LINEAR_MIPMAP_NEAREST", GL_LINEAR_MIPMAP_NEAREST},
    {"NEAREST_MIPMAP_LINEAR", GL_NEAREST_MIPMAP_LINEAR},
    {"LINEAR_MIPMAP_LINEAR", GL_LINEAR_MIPMAP_LINEAR},
};

static void readRenderState(Properties& properties, RenderState& state) {
    while (const char* key = properties.getNextProperty()) {
        // A variable that nobody has set is no value.
        if (const char* value = properties.getString()) state.getStateBlock()->setState(key, value);
    }
}

static void readUniform(const Properties& properties, const char* name, GLProgramState& state) {
    switch (properties.getType(name)) {
        case Properties::NUMBER:
            return state.setUniformFloat(name, properties.getFloat(name));
        case Properties::VECTOR2: {
            Vec2 value;
            properties.getVec2(name, &value);
            return state.setUniformVec2(name, value);
        }
        case Properties::VECTOR3: {
            Vec3 value;
            properties.getVec3(name, &value);
            return state.setUniformVec3(name, value);
        }
        case Properties::VECTOR4: {
            Vec4 value;
            properties.getVec4(name, &value);
            return state.setUniformVec4(name, value);
        }
        case Properties::MATRIX: {
            Mat4 value;
            properties.getMat4(name, &value);
            return state.setUniformMat4(name, value);
        }
        default:
            if (const char* binding = properties.getString(name)) state.setParameterAutoBinding(name, binding);
    }
}

static void readSampler(const Properties& properties, GLProgramState& state) {
    const char* path = properties.getString("path");
    Texture2D* texture = path ? TextureCache::getInstance()->addImage(path) : nullptr;
    if (!texture) return;

    const bool mipmaps = lowerCase(properties.getString("mipmap", "")) == "true";
    if (mipmaps) texture->generateMipmap();
    const auto read = [&](const char* key, const auto& words, unsigned otherwise) {
        return valueOf(properties.getString(key, ""), words, otherwise);
    };
    texture->setTexParameters(
        {.minFilter = read("minFilter", minFilters, mipmaps ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR),
         .magFilter = read("magFilter", magFilters, GL_LINEAR),
         .wrapS = read("wrapS", wraps, GL_CLAMP_TO_EDGE),
         .wrapT = read("wrapT", wraps, GL_CLAMP_TO_EDGE)});
    state.setUniformTexture(properties.getId(), texture);
}

static void readShader(Properties& properties, Pass& pass) {
    const char* vertexShader = properties.getString("vertexShader");
    const char* fragmentShader = properties.getString("fragmentShader");
    if (!vertexShader || !fragmentShader) return;
    const char* defines = properties.getString("defines", "");
    GLProgramState* state = GLProgramState::getOrCreateWithShaders(vertexShader, fragmentShader, defines, false);
    if (!state) return;

    pass.setGLProgramState(state);
    while (const char* key = properties.getNextProperty()) {
        const std::string name = key;
        if (name != "vertexShader" && name != "fragmentShader" && name != "defines") {
            readUniform(properties, key, *state);
        }
    }
    while (Properties* inner = properties.getNextNamespace()) {
        if (inner->getNamespace() == "sampler") readSampler(*inner, *state);
    }
}

static void readPass(Properties& properties, Pass& pass) {
    while (Properties* inner = properties.getNextNamespace()) {
        if (inner->getNamespace() == "shader") {
            readShader(*inner, pass);
        } else if (inner->getNamespace() == "renderState") {
            readRenderState(*inner, pass);
        } else {
            return;  // A block of another kind ends the pass.
        }
    }
}

static void readTechnique(Properties& properties, Technique& technique, Material& material) {
    technique.setName(properties.getId());
    while (Properties* inner = properties.getNextNamespace()) {
        if (inner->getNamespace() == "pass") {
            Pass* pass = Pass::create(&technique);
            technique.addPass(pass);
            readPass(*inner, *pass);
        } else if (inner->getNamespace() == "renderState") {
            readRenderState(*inner, material);
        }
    }
}

void readMaterial(Properties& properties, Material& material) {
    material.setName(properties.getId());
    while (Properties* inner = properties.getNextNamespace()) {
        if (inner->getNamespace() == "technique") {
            Technique* technique = Technique::create(&material);
            material.addTechnique(technique);
            readTechnique(*inner, *technique, material);
            if (!material.getTechnique()) material.setTechnique(technique->getName());
        } else if (inner->getNamespace() == "renderState") {
            readRenderState(*inner, material);
        }
    }
}

}  // namespace engine
