#include "renderer/textures/imageLoading.h"

#include <chrono>
#include <deque>
#include <mutex>

#include "base/AsyncTaskPool.h"
#include "base/Scheduler.h"
#include "renderer/image/Image.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

static PixelFormat textureFormat(const Image& image, PixelFormat wanted) {
    return image.getFileType() == Image::Format::ETC ? PixelFormat::RGB888 : wanted;
}

RefPtr<Image> decodeImage(const std::string& fullPath, const ImageOptions& options) {
    auto image = RefPtr<Image>::adopt(new Image);
    if (!image->initWithImageFileThreadSafe(fullPath, options.lowResolution, options.premultiplyAlpha)) return nullptr;
    image->convertTo(textureFormat(*image, options.format));
    return image;
}

using Clock = std::chrono::steady_clock;

static std::mutex waitingMutex;
static std::deque<std::function<void()>> waiting;

/// True when nothing is left.
static bool performWaitingUntil(Clock::time_point end) {
    std::unique_lock lock(waitingMutex);
    while (!waiting.empty()) {
        std::function<void()> work = std::move(waiting.front());
        lock.unlock();
        work();
        work = {};  // What it held may have more work to hand over.
        lock.lock();
        waiting.pop_front();
        if (Clock::now() >= end) break;
    }
    return waiting.empty();
}

static void performWaiting() {
    constexpr auto spareTime = std::chrono::milliseconds(4);
    const bool done = performWaitingUntil(Clock::now() + spareTime);
    if (!done) Scheduler::getMain()->performFunctionInMainThread(performWaiting);  // In the next frame.
}

void performAllWaitingWork() {
    performWaitingUntil(Clock::time_point::max());
}

void performInSpareTime(std::function<void()> work) {
    const std::lock_guard lock(waitingMutex);
    waiting.push_back(std::move(work));
    if (waiting.size() == 1) Scheduler::getMain()->performFunctionInMainThread(performWaiting);
}

void loadInBackground(std::function<RefPtr<Image>()> decode, std::function<void(const Image*)> done) {
    // Moved on, not copied: the worker must not be the last to hold it.
    auto task = [decode = std::move(decode), done = std::move(done)]() mutable {
        performInSpareTime([image = decode(), done = std::move(done)] { done(image); });
    };
    AsyncTaskPool::getInstance()->enqueue(AsyncTaskPool::TaskType::IO, std::move(task));
}

bool fillTexture(Texture2D& texture, const Image& image, PixelFormat format) {
    texture.setFromETC(image.getFileType() == Image::Format::ETC);
    return texture.initWithImage(&image, textureFormat(image, format));
}

}  // namespace engine
