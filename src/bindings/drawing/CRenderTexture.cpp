#include "actions/CallFunc.h"
#include "drawing/RenderTexture.h"
#include "renderer/textures/Texture2D.h"
#include "script/ScriptType.h"
#include "sprites/Sprite.h"

namespace engine {

extern ScriptType cNode;

static void beginWithClear(RenderTexture& texture, Color4B color, bool clearDepth, bool clearStencil) {
    if (clearStencil) {
        texture.beginWithClear(Color4F(color), 1, 0);
    } else if (clearDepth) {
        texture.beginWithClear(Color4F(color), 1);
    } else {
        texture.beginWithClear(Color4F(color));
    }
}

static bool saveToFile(RenderTexture& texture, const std::string& name, bool keepAlpha, CallFunc* done, uint8_t quality,
                       bool reversePremultipliedAlpha) {
    std::function<void()> callback;
    if (done) callback = [kept = RefPtr<CallFunc>(done)] { kept->execute(); };
    return texture.saveToFile(name, keepAlpha, callback, quality, reversePremultipliedAlpha);
}

static constexpr ScriptMethod renderTextureMethods[] = {
    method<"RenderTexture", "setDesignSize",
           [](RenderTexture& texture, float x, float y, float width, float height) {
               texture.setDesignSize(x, y, width, height);
           }>("SetDesignSize(x, y, width, height)"),
    method<"RenderTexture", "begin", [](RenderTexture& texture) { texture.begin(); }>("Begin").about(
        "What nodes draw in Visit() goes into the picture, up to End()."),
    method<"RenderTexture", "end", [](RenderTexture& texture) { texture.end(); }>("End"),
    method<"RenderTexture", "Clear", [](RenderTexture& texture, Color4B color) { texture.clear(Color4F(color)); }>(
        "Clear(red, green, blue, alpha)"),
    method<"RenderTexture", "BeginWithClear",
           [](RenderTexture& texture, Color4B color, Opt<bool> clearDepth, Opt<bool> clearStencil) {
               beginWithClear(texture, color, clearDepth, clearStencil);
           }>("BeginWithClear(red, green, blue, alpha)", "clearDepth", "cleatStencil"),
    method<"RenderTexture", "SaveToFile",
           [](RenderTexture& texture, const std::string& name, bool keepAlpha, Opt<CallFunc*> done,
              Opt<uint8_t, 75> quality, Opt<bool, true> reversePremultipliedAlpha) {
               return saveToFile(texture, name, keepAlpha, done, quality, reversePremultipliedAlpha);
           }>("SaveToFile(file, keepAlpha)", "callFunc", "saveQuality", "reversePremultiplieAlpha"),
    method<"RenderTexture", "GetTexture",
           [](RenderTexture& texture) { return texture.getSprite() ? texture.getSprite()->getTexture() : nullptr; }>(
        "GetTexture"),
    method<"RenderTexture", "SetKeepMatrix", [](RenderTexture& texture, bool keep) { texture.setKeepMatrix(keep); }>(
        "SetKeepMatrix(keep)"),
    method<"RenderTexture", "Render", [](RenderTexture& texture) { texture.render(); }>("Render"),
};

extern ScriptType cRenderTexture;
ScriptType cRenderTexture{
    .name = "CRenderTexture",
    .wraps = &scriptTypeOf<RenderTexture>,
    .methods = renderTextureMethods,
    .ancestor = &cNode,
    .creator = creator<[](float width, float height, Opt<PixelFormat, PixelFormat::RGBA8888> format,
                          Opt<int> depthStencilFormat) {
        return RenderTexture::create(static_cast<int>(width), static_cast<int>(height), format,
                                     static_cast<unsigned>(static_cast<int>(depthStencilFormat)));
    }>("(width, height)", "format", "stencil"),
    .creationError = "CRenderTexture",
};

}  // namespace engine
