#include "base/log.h"
#include "renderer/textures/Texture2D.h"
#include "renderer/textures/whiteTexture.h"
#include "scene/Director.h"
#include "script/ScriptType.h"

namespace engine {

static bool mayChange(const Texture2D& texture) {
    if (!isWhiteTexture(texture)) return true;
    logError(
        "The white texture of sprites without a picture can't be changed: give the sprite a CTexture2D of its own");
    return false;
}

static void initTextureWithData(Texture2D& texture, std::string_view pixels, int width, int height,
                                PixelFormat format) {
    if (!mayChange(texture)) return;
    if (texture.initWithData(pixels.data(), pixels.size(), format, width, height, Size(width, height))) return;
    logError("InitWithData: %d bytes make no texture of %d x %d pixels in format %d", static_cast<int>(pixels.size()),
             width, height, static_cast<int>(format));
}

static void setAntiAlias(Texture2D& texture, bool antiAlias) {
    if (!mayChange(texture)) return;
    if (antiAlias) {
        texture.setAntiAliasTexParameters();
    } else {
        texture.setAliasTexParameters();
    }
}

static constexpr ScriptMethod texture2DMethods[] = {
    method<"Texture2D", "InitWithData", initTextureWithData>("InitWithData(pixels, width, height, pixelFormat)"),
    method<"Texture2D", "getContentSize", [](Texture2D& texture) { return texture.getContentSize(); }>(
        "GetContentSize"),
    method<"Texture2D", "getContentSizeInPixels", [](Texture2D& texture) { return texture.getContentSizeInPixels(); }>(
        "GetContentSizeInPixels"),
    method<"Texture2D", "getName", [](Texture2D& texture) { return texture.getName(); }>("GetName"),
    method<"Texture2D", "SetTexParamsAntiAlias", setAntiAlias>("SetTexParamsAntiAlias(enabled)"),
    method<"Texture2D", "SetTexParams",
           [](Texture2D& texture, unsigned minFilter, unsigned magFilter, unsigned wrapS, unsigned wrapT) {
               if (mayChange(texture)) texture.setTexParameters({minFilter, magFilter, wrapS, wrapT});
           }>("SetTexParams(minFilter, magFilter, wrapX, wrapY)"),
    method<"Texture2D", "getPixel", [](Texture2D& texture, unsigned x, unsigned y) { return texture.getPixel(x, y); }>(
        "GetPixel(x, y)"),
    method<"Texture2D", "HasPremultipliedAlpha", [](Texture2D& texture) { return texture.hasPremultipliedAlpha(); }>(
        "HasPremultipliedAlpha"),
    method<"Texture2D", "GenerateMipmap",
           [](Texture2D& texture) {
               if (!mayChange(texture)) return;
               texture.generateMipmap();
               setAntiAlias(texture, Director::getInstance()->isTextureAntiAlias());
           }>("GenerateMipmap"),
};

extern ScriptType cTexture2D;
ScriptType cTexture2D{
    .name = "CTexture2D",
    .wraps = &scriptTypeOf<Texture2D>,
    .methods = texture2DMethods,
    .creator = creator<[] { return RefPtr<Texture2D>::adopt(new Texture2D); }>(),
};

}  // namespace engine
