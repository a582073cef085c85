#include "renderer/GraphicsCard.h"

#include <array>
#include <cstring>

#include "base/Configuration.h"
#include "base/log.h"
#include "renderer/gl.h"
#include "renderer/glCheck.h"
#include "renderer/targets/renderBuffer.h"

namespace engine {

GraphicsCard* GraphicsCard::getInstance() {
    static GraphicsCard card;
    return &card;
}

static const char* textOf(GLenum name) {
    const char* text = reinterpret_cast<const char*>(glGetString(name));
    return text ? text : "";
}

static int numberOf(GLenum name) {
    GLint number = 0;
    glGetIntegerv(name, &number);
    return number;
}

void GraphicsCard::gatherGPUInfo() {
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
    _qualcommGPU = has("GL_QCOM");
    _depth24 = true;
    _packedDepthStencil = true;
    _depthTexture = isGL3() || has("GL_OES_depth_texture");
    _shadowSampler = isGL3() || has("GL_EXT_shadow_samplers");

    Configuration* settings = Configuration::getInstance();
    settings->updateDictValue("gl.supports_vao", false);  // Until a script wants them.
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
        {"gl.supports_OES_map_buffer", has("GL_OES_mapbuffer")},
        {"gl.qualcomm_andreno_gpu", _qualcommGPU},
        {"support32bpp", supports32bpp()},
        {"gl.supports_OES_depth24", _depth24},
        {"gl.supports_OES_packed_depth_stencil", _packedDepthStencil},
        {"gl.supports_OES_depth_texture", _depthTexture},
        {"gl.supports_shadow_sampler", _shadowSampler},
        {"gl.gamma_correct", settings->isGammaCorrect()},
    };
    for (const auto& [key, value] : facts) settings->setValue(key, value);
    checkGLError();
}

void GraphicsCard::setSupportsOESDepthTexture(bool supports) {
    if (supports == _depthTexture) return;
    _depthTexture = supports;
    Configuration::getInstance()->setValue("gl.supports_OES_depth_texture", supports);
}

// --- Depth buffers ---

namespace {

enum class Tried { NOT_YET, WORKS, REFUSED };
struct DepthFormat {
    GLenum format;
    Tried tried = Tried::NOT_YET;
    bool hasStencil() const { return format == GL_DEPTH24_STENCIL8; }
};
std::array<DepthFormat, 3> depthFormats{{{GL_DEPTH24_STENCIL8}, {GL_DEPTH_COMPONENT24}, {GL_DEPTH_COMPONENT16}}};

}  // namespace

static bool attach(GLenum attachment, unsigned buffer, const char* name) {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    const GLenum error = glGetError();
    const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (error == GL_NO_ERROR && complete) return true;
    log("ERROR:%s attachment error:%d", name, static_cast<int>(error));
    return false;
}

/// 0 when the driver refuses the format.
static unsigned attachNewBuffer(const DepthFormat& depth, int width, int height) {
    const unsigned buffer = makeRenderBuffer(depth.format, width, height);
    if (buffer && attach(GL_DEPTH_ATTACHMENT, buffer, "depth") &&
        (!depth.hasStencil() || attach(GL_STENCIL_ATTACHMENT, buffer, "stencil"))) {
        return buffer;
    }
    log("ERROR:Could not gen renderBuffer: depth buffer format:0x%04X, size:%d, %d\nNow try another format",
        depth.format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, 0);
    if (depth.hasStencil()) glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, 0);
    deleteRenderBuffer(buffer);
    checkGLError();
    return 0;
}

bool GraphicsCard::genDepthAndStencilRenderBuffer(unsigned& depthBuffer, int width, int height, unsigned format) {
    // A hopeless size says nothing about the formats.
    const int largest = static_cast<int>(getGLInteger(GL_MAX_RENDERBUFFER_SIZE));
    if (width <= 0 || height <= 0 || width > largest || height > largest) return false;
    // Any other format stands for a depth of 24 bits.
    size_t i = format == GL_DEPTH24_STENCIL8 ? 0 : format == GL_DEPTH_COMPONENT16 ? 2 : 1;
    for (; i < depthFormats.size(); ++i) {
        DepthFormat& depth = depthFormats[i];
        if (depth.tried == Tried::REFUSED) continue;
        depthBuffer = attachNewBuffer(depth, width, height);
        if (depthBuffer) {
            depth.tried = Tried::WORKS;
            return true;
        }
        if (depth.tried == Tried::NOT_YET) depth.tried = Tried::REFUSED;
        if (depth.hasStencil()) _packedDepthStencil = false;
        if (depth.format == GL_DEPTH_COMPONENT24) _depth24 = false;
    }
    return false;
}

}  // namespace engine
