#include "base/log.h"
#include "bindings/sprites/paletteNumbers.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "script/ScriptType.h"
#include "sprites/SpriteFrame.h"
#include "sprites/effects/ShaderSprite.h"
#include "sprites/palettes/TColorManager.h"

namespace engine {

using extension::ShaderSprite;
extern ScriptType cSprite;

/// Scripts leave a rectangle out, or give zeros, for the whole picture.
using OptRect = Opt<float>;
static constexpr char noFile = '\0';

static ShaderSprite* createShaderSpriteWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    if (rect.equals(Rect::ZERO)) return ShaderSprite::createWithTexture(texture);
    return ShaderSprite::createWithTexture(texture, rect, rotated);
}

static ShaderSprite* createShaderSpriteWithFile(const std::string& file, const Rect& rect, int format) {
    if (file.empty()) return createShaderSpriteWithTexture(nullptr, rect, false);
    const PixelFormatOverride override(format);
    return rect.equals(Rect::ZERO) ? ShaderSprite::create(file) : ShaderSprite::create(file, rect);
}

static std::tuple<bool, int, int, int> getHSL(const ShaderSprite& sprite) {
    int hue, saturation, brightness;
    const bool on = sprite.getHSL(hue, saturation, brightness);
    return {on, hue, saturation, brightness};
}

static bool setPalProject(ShaderSprite& sprite, std::vector<int> colors, const std::string& name) {
    if (colors.empty() || colors.size() > 3) return false;
    colors.resize(3);
    return sprite.setPalProject(name, colors[0], colors[1], colors[2]);
}

static PyObject* setPal(const std::vector<int>& numbers, const std::string& name, const std::string& key) {
    if (const std::optional<TColorEntries> entries = toPaletteEntries(numbers, 256)) {
        return toScript(TColorManager::getInstance()->addPalProject(name, key, *entries));
    }
    logDebugError("ShaderSprite SetPal tuple params wrong!");
    PyErr_SetString(PyExc_TypeError, "SetPal takes 36 numbers");
    return nullptr;
}

static constexpr ScriptMethod shaderSpriteMethods[] = {
    function<[](Opt<const char*, &noFile> file, OptRect x, OptRect y, OptRect width, OptRect height,
                Opt<int, -1> format) {
        return Owned<ShaderSprite>{createShaderSpriteWithFile(file.value, {x, y, width, height}, format)};
    }>("CreateWithFile", "filename", "x", "y", "width", "height", "pixelFormat"),
    function<[](Texture2D* texture, OptRect x, OptRect y, OptRect width, OptRect height, Opt<bool> rotated) {
        return Owned<ShaderSprite>{createShaderSpriteWithTexture(texture, {x, y, width, height}, rotated)};
    }>("CreateWithTexture(texture)", "x", "y", "width", "height", "rotated"),
    function<[](SpriteFrame& frame) { return Owned<ShaderSprite>{ShaderSprite::createWithSpriteFrame(&frame)}; }>(
        "CreateWithSpriteFrame(frame)"),

    method<"ShaderSprite", "SetGrey", [](ShaderSprite& sprite, bool on) { sprite.setGrey(on); }>("SetGrey(grey)"),
    method<"ShaderSprite", "isGrey", [](ShaderSprite& sprite) { return sprite.isGrey(); }>("IsGrey"),
    method<"ShaderSprite", "SetLight", [](ShaderSprite& sprite, int level) { sprite.setLight(level); }>(
        "SetLight(level)")
        .about("From 0, black, to 16, twice as bright."),
    method<"ShaderSprite", "SetRepeat",
           [](ShaderSprite& sprite, bool on, int type) { sprite.setRepeat(on, type, sprite.isGrey()); }>(
        "SetRepeat(enabled, kind)"),
    method<"ShaderSprite", "SetHSL",
           [](ShaderSprite& sprite, bool on, Opt<int> hue, Opt<int> saturation, Opt<int> brightness) {
               sprite.setHSL(on, hue, saturation, brightness);
           }>("SetHSL(enabled)", "hue", "saturation", "bright")
        .about("The hue in degrees, the others in percent."),
    method<"ShaderSprite", "GetHSL", [](ShaderSprite& sprite, AnyArguments) { return getHSL(sprite); }>("GetHSL"),
    method<"ShaderSprite", "SetBlur",
           [](ShaderSprite& sprite, bool on, Opt<float, 4> radius, Opt<float, 3> samples) {
               sprite.setBlur(on, radius, samples);
           }>("SetBlur(enabled)", "blurRadius", "sampleNum"),
    method<"ShaderSprite", "SetCustomEffect",
           [](ShaderSprite& sprite, bool on, GLProgramState* state, Opt<bool> batched) {
               sprite.setCustomEffect(on, state, batched);
           }>("SetCustomEffect(enabled, shader)", "enableBatchDraw"),

    method<"ShaderSprite", "SetPalProject", setPalProject>("SetPalProject(colors, name)"),
    method<"ShaderSprite", "ClearPalProject",
           [](ShaderSprite& sprite, const std::string& name) { sprite.setPalProject(name, 0, 0, 0); }>(
        "ClearPalProject(name)"),
    function<setPal>("SetPal(numbers, name, key)"),
};

extern ScriptType cShaderSprite;
ScriptType cShaderSprite{
    .name = "CShaderSprite",
    .wraps = &scriptTypeOf<ShaderSprite>,
    .methods = shaderSpriteMethods,
    .ancestor = &cSprite,
    .creator = creator<[](AnyArguments) { return ShaderSprite::create(); }>(),
};

}  // namespace engine
