#include "scene/screenCapture.h"

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "base/AsyncTaskPool.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "platform/GLView.h"
#include "renderer/gl.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerCustom.h"

namespace engine::utils {

Size frameBufferSize() {
    const GLView* view = Director::getInstance()->getOpenGLView();
    if (!view) return {};
    return view->getFrameSize() * view->getFrameZoomFactor() * static_cast<float>(view->getRetinaFactor());
}

RefPtr<Image> readFrameBuffer() {
    const Size size = frameBufferSize();
    if (size.width < 1 || size.height < 1) return nullptr;
    const int width = static_cast<int>(size.width), height = static_cast<int>(size.height);
    const int64_t rowSize = int64_t{width} * 4;

    Data pixels;
    pixels.fastSet(static_cast<unsigned char*>(std::malloc(rowSize * height)), rowSize * height);
    unsigned char* row = pixels.getBytes();
    if (!row) return nullptr;
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, row);

    // GL gives the bottom row first.
    for (unsigned char* last = row + rowSize * (height - 1); row < last; row += rowSize, last -= rowSize) {
        std::swap_ranges(row, row + rowSize, last);
    }
    const auto image = RefPtr<Image>::adopt(new Image);
    return image->initWithRawData(std::move(pixels), width, height, false) ? image : nullptr;
}

void captureScreen(const AfterCaptured& afterCaptured, const std::string& fileName) {
    // The request belongs to its listener, so one that the end of the game takes away doesn't stand in the way later.
    using Request = EventListener*;
    static std::weak_ptr<Request> waiting;
    if (!waiting.expired()) {
        logDebug("Warning: CaptureScreen has been called already, don't call more than once in one frame.");
        return;
    }

    const auto request = std::make_shared<Request>();
    waiting = request;
    EventDispatcher* dispatcher = Director::getInstance()->getEventDispatcher();
    *request = dispatcher->addCustomEventListener("director_after_draw", [=](EventCustom*) {
        dispatcher->removeEventListener(*request);
        waiting.reset();
        onCaptureScreen(afterCaptured, fileName);
    });
}

void onCaptureScreen(const AfterCaptured& afterCaptured, const std::string& fileName) {
    const auto report = [afterCaptured](bool succeeded, const std::string& path) {
        if (afterCaptured) afterCaptured(succeeded, path);
    };

    // The result belongs to the last step of a capture. So the next one may start when that step is over, and also
    // when it never runs because the game ended.
    static std::weak_ptr<bool> running;
    if (!running.expired()) {
        logDebug("Screen capture is already working");
        return report(false, fileName);
    }

    const RefPtr<Image> image = readFrameBuffer();
    if (!image) {
        logDebug("Malloc Image memory failed!");
        return report(false, "");
    }
    FileUtils* files = FileUtils::getInstance();
    const std::string path = files->isAbsolutePath(fileName) ? fileName : files->getWritablePath() + fileName;
    const auto saved = std::make_shared<bool>(false);
    running = saved;
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [image, path, result = saved.get()] { *result = image->saveToFile(path, true, 75); },
        [report, path, saved] { report(*saved, path); });
}

}  // namespace engine::utils
