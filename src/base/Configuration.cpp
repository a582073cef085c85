#include "base/Configuration.h"

#include <array>
#include <cstring>

#include "base/Scheduler.h"
#include "base/log.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"

namespace engine {

static Configuration* configuration = nullptr;
std::function<void()> Configuration::reloadLitShaders;

Configuration* Configuration::getInstance() {
    if (!configuration) configuration = new Configuration;
    return configuration;
}

void Configuration::destroyInstance() {
    if (configuration) configuration->release();
    configuration = nullptr;
}

Configuration::Configuration() {
    _values["compiled_with_profiler"] = false;
    _values["compiled_with_gl_state_cache"] = true;
    _values["build_type"] = "RELEASE";
}

// What the card can do

static const char* textOf(GLenum name) {
    const char* text = reinterpret_cast<const char*>(glGetString(name));
    return text ? text : "";
}

static int numberOf(GLenum name) {
    GLint number = 0;
    glGetIntegerv(name, &number);
    return number;
}

void Configuration::gatherGPUInfo() {
    const char* extensions = textOf(GL_EXTENSIONS);
    const auto has = [extensions](const char* name) { return std::strstr(extensions, name) != nullptr; };

    _maxTextureSize = numberOf(GL_MAX_TEXTURE_SIZE);
    _maxTextureUnits = numberOf(GL_MAX_COMBINED_TEXTURE_IMAGE_UNITS);
    _npot = true;
    _s3tc = has("GL_EXT_texture_compression_s3tc");
    _atitc = has("GL_AMD_compressed_ATC_texture");
    _pvrtc = has("GL_IMG_texture_compression_pvrtc");
    _bgra8888 = has("GL_IMG_texture_format_BGRA8888") || has("GL_EXT_bgra");
    _discardFramebuffer = has("GL_EXT_discard_framebuffer");
    _shareableVAO = false;
    _qualcommGPU = has("GL_QCOM");
    _depth24 = true;
    _packedDepthStencil = true;
    _depthTexture = isGL3() || has("GL_OES_depth_texture");
    _shadowSampler = isGL3() || has("GL_EXT_shadow_samplers");

    const std::pair<const char*, Value> facts[] = {
        {"gl.vendor", textOf(GL_VENDOR)},
        {"gl.renderer", textOf(GL_RENDERER)},
        {"gl.version", textOf(GL_VERSION)},
        {"gl.extensions", extensions},
        {"gl.max_texture_size", _maxTextureSize},
        {"gl.max_texture_units", _maxTextureUnits},
        {"gl.supports_ETC1", has("GL_OES_compressed_ETC1_RGB8_texture")},
        {"gl.supports_S3TC", _s3tc},
        {"gl.supports_ATITC", _atitc},
        {"gl.supports_PVRTC", _pvrtc},
        {"gl.supports_NPOT", _npot},
        {"gl.supports_instance", supportsInstance()},
        {"gl.gl3", isGL3()},
        {"gl.supports_BGRA8888", _bgra8888},
        {"gl.supports_discard_framebuffer", _discardFramebuffer},
        {"gl.supports_vao", _shareableVAO},
        {"gl.supports_OES_map_buffer", has("GL_OES_mapbuffer")},
        {"gl.qualcomm_andreno_gpu", _qualcommGPU},
        {"support32bpp", supports32bpp()},
        {"gl.supports_OES_depth24", _depth24},
        {"gl.supports_OES_packed_depth_stencil", _packedDepthStencil},
        {"gl.supports_OES_depth_texture", _depthTexture},
        {"gl.supports_shadow_sampler", _shadowSampler},
        {"gl.gamma_correct", _gammaCorrect},
    };
    for (const auto& [key, value] : facts) _values[key] = value;
    checkGLError();
}

void Configuration::setSupportsOESDepthTexture(bool supports) {
    if (supports == _depthTexture) return;
    _depthTexture = supports;
    _values["gl.supports_OES_depth_texture"] = supports;
}

// Settings

const Value& Configuration::getValue(const std::string& key, const Value& defaultValue) const {
    const auto found = _values.find(key);
    return found == _values.end() ? defaultValue : found->second;
}

bool* Configuration::switchOf(const std::string& key) {
    if (key == "old_download") return &_oldDownload;
    if (key == "gl.supports_vao") return &_shareableVAO;
    if (key == "gl.gamma_correct") return &_gammaCorrect;
    if (key == "sequence_use_array") return &_sequenceUseArray;
    if (key == "3d.old_phong") return &_oldPhong;
    return nullptr;
}

int* Configuration::lightCountOf(const std::string& key) {
    if (key == "3d.max_dir_light") return &_maxDirLights;
    if (key == "3d.max_point_light") return &_maxPointLights;
    if (key == "3d.max_spot_light") return &_maxSpotLights;
    return nullptr;
}

void Configuration::updateDictValue(const std::string& key, const Value& value) {
    if (int* count = lightCountOf(key)) {
        if (*count == value.asInt()) return;
        *count = value.asInt();
        requestShaderReload();
    } else if (bool* setting = switchOf(key)) {
        *setting = value.asBool();
    } else if (key == "3d.animate_quality") {
        _animateQuality = value.asInt();
    } else if (key == "gl_err_check") {
        setGLErrorCheckEnabled(value.asBool());
    } else {
        return;
    }
    _values[key] = value;
}

void Configuration::loadConfig(const ValueMap& file) {
    const auto find = [](const ValueMap& map, const char* key) -> const Value& {
        const auto found = map.find(key);
        return found == map.end() ? Value::Null : found->second;
    };
    const Value& data = find(file, "data");
    if (find(find(file, "metadata").asValueMap(), "format").asInt() != 1 || data.getType() != Value::Type::MAP) return;

    for (const auto& [key, value] : data.asValueMap()) _values.emplace(key, value);
    const std::pair<const char*, int*> numbers[] = {{"3d.max_dir_light", &_maxDirLights},
                                                    {"3d.max_point_light", &_maxPointLights},
                                                    {"3d.max_spot_light", &_maxSpotLights},
                                                    {"3d.animate_quality", &_animateQuality}};
    for (const auto& [key, number] : numbers) *number = _values.emplace(key, *number).first->second.asInt();
    _values["gl_err_check"] = isGLErrorCheckEnabled();
    requestShaderReload();
}

void Configuration::requestShaderReload() {
    static bool pending = false;
    if (pending) return;
    pending = true;
    Scheduler::getMain()->performFunctionInMainThread([] {
        pending = false;
        if (reloadLitShaders) reloadLitShaders();
    });
}

// Depth buffers

namespace {

enum class Tried { NOT_YET, WORKS, FAILED };
struct DepthFormat {
    GLenum format;
    Tried tried = Tried::NOT_YET;
};
DepthFormat packedFormat{GL_DEPTH24_STENCIL8};
std::array<DepthFormat, 2> depthFormats{DepthFormat{GL_DEPTH_COMPONENT24}, DepthFormat{GL_DEPTH_COMPONENT16}};

}  // namespace

static void makeRenderBuffer(unsigned& buffer, GLenum format, int width, int height) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
}

static bool attach(GLenum attachment, unsigned buffer, const char* name) {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    const GLenum error = glGetError();
    const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (error == GL_NO_ERROR && complete) return true;
    log("ERROR:%s attachment error:%d", name, static_cast<int>(error));
    return false;
}

static void deleteRenderBuffer(unsigned& buffer) {
    if (buffer) glDeleteRenderbuffers(1, &buffer);
    buffer = 0;
}

bool Configuration::genPackedRenderBuffer(unsigned& buffer, int width, int height) {
    makeRenderBuffer(buffer, packedFormat.format, width, height);
    const GLenum error = glGetError();
    if (error != GL_NO_ERROR) {
        log("ERROR:glRenderbufferStorage error:%d", static_cast<int>(error));
    } else if (attach(GL_DEPTH_ATTACHMENT, buffer, "depth") && attach(GL_STENCIL_ATTACHMENT, buffer, "stencil")) {
        packedFormat.tried = Tried::WORKS;
        return true;
    }
    log("ERROR:Could not gen renderBuffer: depth buffer format:0x%04X, size:%d, %d", packedFormat.format, width,
        height);
    if (packedFormat.tried == Tried::NOT_YET) packedFormat.tried = Tried::FAILED;
    _packedDepthStencil = false;
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, 0);
    deleteRenderBuffer(buffer);
    checkGLError();
    return false;
}

bool Configuration::genDepthRenderBuffer(unsigned& buffer, int width, int height, unsigned format) {
    for (size_t i = format == GL_DEPTH_COMPONENT16 ? 1 : 0; i < depthFormats.size(); ++i) {
        DepthFormat& candidate = depthFormats[i];
        if (candidate.tried == Tried::FAILED) continue;
        makeRenderBuffer(buffer, candidate.format, width, height);
        if (attach(GL_DEPTH_ATTACHMENT, buffer, "depth")) {
            candidate.tried = Tried::WORKS;
            return true;
        }
        log("ERROR:Could not gen renderBuffer: depth buffer format:0x%04X, size:%d, %d\nNow try another format",
            candidate.format, width, height);
        if (candidate.format == GL_DEPTH_COMPONENT24) _depth24 = false;
        if (candidate.tried == Tried::NOT_YET) candidate.tried = Tried::FAILED;
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, 0);
        deleteRenderBuffer(buffer);
        checkGLError();
    }
    return false;
}

bool Configuration::genDepthAndStencilRenderBuffer(unsigned& depthBuffer, int width, int height, unsigned format) {
    // A hopeless size says nothing about the formats.
    if (width <= 0 || height <= 0) return false;
    const bool packed = format == packedFormat.format && packedFormat.tried != Tried::FAILED;
    return (packed && genPackedRenderBuffer(depthBuffer, width, height)) ||
           genDepthRenderBuffer(depthBuffer, width, height, format);
}

}  // namespace engine
