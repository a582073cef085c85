#include "services/ScreenShot.h"

#include <algorithm>
#include <cstring>

#include "actions/CallFunc.h"
#include "base/log.h"
#include "base/mainThread.h"
#include "files/FileUtils.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerCustom.h"
#include "scene/screenCapture.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/scriptErrors.h"
#include "script/wrapRef.h"

namespace engine::extension {

/// The nearest pixel, counted from the bottom left corner.
static RefPtr<Image> shrink(const Image& frame, float scale) {
    const Size size = utils::frameBufferSize() * scale;
    const int width = static_cast<int>(size.width), height = static_cast<int>(size.height);
    Data pixels = Data::allocate(int64_t{width} * height * 4);
    unsigned char* target = pixels.getBytes();
    if (width < 1 || height < 1 || !target) return nullptr;

    const auto sourceOf = [scale](int index, int count) -> int64_t {
        return std::min(static_cast<int>(static_cast<float>(index) / scale), count - 1);
    };
    for (int row = height - 1; row >= 0; --row) {
        const int64_t fromTop = frame.getHeight() - 1 - sourceOf(row, frame.getHeight());
        const unsigned char* source = frame.getData() + fromTop * frame.getWidth() * 4;
        for (int column = 0; column < width; ++column, target += 4) {
            std::memcpy(target, source + sourceOf(column, frame.getWidth()) * 4, 4);
        }
    }
    const auto image = RefPtr<Image>::adopt(new Image);
    return image->initWithRawData(std::move(pixels), width, height, false) ? image : nullptr;
}

static void save(const Image& image, const std::string& name, uint8_t quality) {
    const FileUtils* files = FileUtils::getInstance();
    const std::string path = files->isAbsolutePath(name) ? name : files->getResourceRootPath() + name;
    if (!image.saveToFile(path, true, quality)) log("ScreenShot: can't save %s", path.c_str());
}

/// A script's thread has no OpenGL: it would get whatever lay in memory, and leave the GL state cache wrong.
static bool canReadFrame() {
    if (!isMainThread()) log("ScreenShot: only the main thread can take a picture at once");
    return isMainThread();
}

ScreenShot::ScreenShot() = default;

ScreenShot::~ScreenShot() {
    stopWaiting();
}

RefPtr<Texture2D> ScreenShot::getTexture(const Options& options) {
    RefPtr<Image> image = canReadFrame() ? utils::readFrameBuffer() : nullptr;
    if (image && options.scale > 0 && options.scale < 1) image = shrink(*image, options.scale);
    if (!image) return nullptr;
    if (!options.outputPath.empty()) save(*image, options.outputPath, options.saveQuality);

    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!texture->initWithImage(image)) return nullptr;
    texture->setPremultipliedAlpha(true);
    texture->setTextureType(Texture2D::TextureType::SCREEN_SHOT);
    return texture;
}

RefPtr<Texture2D> ScreenShot::getCameraTexture(unsigned short cameraFlag, float scale) {
    Scene* scene = Director::getInstance()->getRunningScene();
    if (!scene || !canReadFrame() || !scene->renderWithCameraFlag(cameraFlag)) return nullptr;
    return getTexture({.scale = scale});
}

void ScreenShot::getTextureWithCallFunc(CallFunc* callback, Options options) {
    stopWaiting();
    _callback = callback;
    _options = std::move(options);
    _listener = Director::getInstance()->getEventDispatcher()->addCustomEventListener(
        "director_after_draw", [this](EventCustom*) { onFrameDrawn(); });
}

void ScreenShot::stopWaiting() {
    if (_listener) Director::getInstance()->getEventDispatcher()->removeEventListener(_listener);
    _listener = nullptr;
    _callback = nullptr;
}

void ScreenShot::onFrameDrawn() {
    const PythonHold hold;
    // Taken out first: the callback may ask for the next picture, or drop this object.
    const RefPtr<CallFunc> callback = _callback;
    stopWaiting();
    if (!callback || isPendingDelete()) return;
    const PyOwned texture(wrapRef(getTexture(_options).get()));
    if (!ReportPyError()) callback->executeWithObject(texture.get());
}

}  // namespace engine::extension
