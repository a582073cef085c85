#include "renderer/image/PixelFormat.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "renderer/gl.h"

namespace engine {

static constexpr unsigned unused = ~0u;

static constexpr std::pair<PixelFormat, PixelFormatInfo> uploadable[] = {
    {PixelFormat::BGRA8888, {GL_RGBA, GL_BGRA, GL_UNSIGNED_BYTE, 32, false, true}},
    {PixelFormat::RGBA8888, {GL_RGBA, GL_RGBA, GL_UNSIGNED_BYTE, 32, false, true}},
    {PixelFormat::RGBA4444, {GL_RGBA, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4, 16, false, true}},
    {PixelFormat::RGB5A1, {GL_RGBA, GL_RGBA, GL_UNSIGNED_SHORT_5_5_5_1, 16, false, true}},
    {PixelFormat::RGB565, {GL_RGB, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, 16, false, false}},
    {PixelFormat::RGB888, {GL_RGB, GL_RGB, GL_UNSIGNED_BYTE, 24, false, false}},
    {PixelFormat::A8, {GL_ALPHA, GL_ALPHA, GL_UNSIGNED_BYTE, 8, false, false}},
    {PixelFormat::I8, {GL_LUMINANCE, GL_LUMINANCE, GL_UNSIGNED_BYTE, 8, false, false}},
    {PixelFormat::AI88, {GL_LUMINANCE_ALPHA, GL_LUMINANCE_ALPHA, GL_UNSIGNED_BYTE, 16, false, true}},
    {PixelFormat::DEPTH, {GL_DEPTH_COMPONENT, GL_DEPTH_COMPONENT, GL_UNSIGNED_BYTE, 32, false, false}},
    {PixelFormat::S3TC_DXT1, {GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, unused, unused, 4, true, false}},
    {PixelFormat::S3TC_DXT3, {GL_COMPRESSED_RGBA_S3TC_DXT3_EXT, unused, unused, 8, true, false}},
    {PixelFormat::S3TC_DXT5, {GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, unused, unused, 8, true, false}},
};

const PixelFormatInfo* getPixelFormatInfo(PixelFormat format) {
    const auto found = std::find_if(std::begin(uploadable), std::end(uploadable),
                                    [format](const auto& entry) { return entry.first == format; });
    return found == std::end(uploadable) ? nullptr : &found->second;
}

}  // namespace engine
