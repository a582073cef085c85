#include "base/log.h"
#include "bindings/sys/sysFunctions.h"
#include "renderer/GraphicsCard.h"
#include "renderer/image/Image.h"
#include "renderer/image/qrCode.h"
#include "renderer/textures/Texture2D.h"

// QR codes are drawn, but none is read.

namespace engine {

static RefPtr<Texture2D> makeQRTexture(const char* text, float size, Opt<const char*>, Opt<float>, Opt<const char*>) {
    if (!(size >= 1 && size <= static_cast<float>(GraphicsCard::getInstance()->getMaxTextureSize()))) return nullptr;
    const int side = static_cast<int>(size);
    int error = 0;
    Data pixels = qrCodePixels(text, side, side, error);
    if (error) logError("ERROR:GenerateQRCode error code:%d", error);
    const auto image = RefPtr<Image>::adopt(new Image);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    const bool made = pixels.getBytes() && image->initWithRawData(std::move(pixels), side, side, false) &&
                      texture->initWithImage(image);
    return made ? texture : nullptr;
}

/// No code is ever found, but only a texture can be searched.
static const char* parseQRTexture(PyObject* wrapper, Opt<int>) {
    Ref* object = nullptr;
    if (!readObject(wrapper, object)) PyErr_Clear();
    return dynamic_cast<Texture2D*>(object) ? "" : nullptr;
}

static constexpr ScriptMethod qrCodeMethods[] = {
    function<makeQRTexture>("GenerateQRImage(text, size)", "thumbPath", "thumbSize", "savePath"),
    function<parseQRTexture>("ParseQRTexture(texture)", "pixelFormat"),
    function<[](PyObject* callback, Opt<const char*>) { answerNow(callback, "(Bs)", 0, "win32 not support"); }>(
        "OpenQRScanView(callback)", "title"),
};

std::span<const ScriptMethod> qrCodeFunctions() {
    return qrCodeMethods;
}

}  // namespace engine
