#include <algorithm>

#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/imageLoading.h"
#include "script/PyOwned.h"
#include "script/PythonHold.h"
#include "script/ScriptCallback.h"
#include "script/wrapRef.h"

// The loader thread decodes one file at a time. For every request it gets one task, which takes whatever is the most
// urgent by then.

namespace engine {

/// Made and freed on the main thread; in between the loader has it for itself. It writes only the image.
struct TextureCache::LoadRequest {
    const RefPtr<TextureCache> cache;
    const std::string path;
    const ImageOptions options;
    const int priority;
    const RefPtr<Texture2D> placeholder;
    const Callback callback;
    RefPtr<Image> image;
};

TextureCache::TextureCache() = default;

TextureCache::~TextureCache() {
    waitForQuit();
}

void TextureCache::addImageAsync(const std::string& file, Callback callback) {
    requestImage(file, false, false, std::move(callback));
}

Texture2D* TextureCache::addImageAsyncWithFormat(const std::string& file, bool lowResolution, Callback callback) {
    return requestImage(file, lowResolution, true, std::move(callback));
}

void TextureCache::addImageAsyncForScript(const std::string& file, PyObject* callable, int argument,
                                          bool lowResolution) {
    requestImage(file, lowResolution, false, [callback = ScriptCallback(callable), argument](Texture2D* texture) {
        if (!callback) return;
        const PythonHold hold;
        const PyOwned wrapper(wrapRef(texture));
        callback.call("(Oi)", wrapper.get(), argument);
    });
}

Texture2D* TextureCache::requestImage(const std::string& file, bool lowResolution, bool needsPlaceholder,
                                      Callback callback) {
    const std::string path = FileUtils::getInstance()->fullPathForFilename(file);
    if (const RefPtr<Texture2D> cached = _textures.at(path)) {
        Texture2D::resetOpaqueDefaultPixelFormat();
        if (callback) callback(cached);
        return cached;
    }
    RefPtr<Texture2D> placeholder;
    if (needsPlaceholder) {
        placeholder = RefPtr<Texture2D>::adopt(new Texture2D);
        _textures.insert(path, placeholder);
    }
    const ImageOptions options{Texture2D::getDefaultAlphaPixelFormat(), lowResolution};
    enqueueAsyncRequest(std::shared_ptr<LoadRequest>(
        new LoadRequest{this, path, options, _asyncPriority, placeholder, std::move(callback), nullptr}));
    return placeholder;
}

void TextureCache::enqueueAsyncRequest(std::shared_ptr<LoadRequest> request) {
    {
        const std::lock_guard lock(_requestMutex);
        // Requests without a priority wait behind all others, even behind those with a negative one.
        const int priority = request->priority;
        const auto next = priority <= 0
                              ? _requests.end()
                              : std::find_if(_requests.begin(), _requests.end(),
                                             [priority](const auto& other) { return other->priority < priority; });
        _requests.insert(next, std::move(request));
    }
    if (!_loader) _loader = std::make_unique<AsyncTaskPool::ThreadTasks>();
    _loader->enqueue([this] { loadImage(); });
}

void TextureCache::loadImage() {
    std::shared_ptr<LoadRequest> request;
    {
        const std::lock_guard lock(_requestMutex);
        request = std::move(_requests.front());
        _requests.pop_front();
    }
    request->image = decodeImage(request->path, request->options);
    // Moved: the last one to hold it must be the main thread.
    performInSpareTime([request = std::move(request)] { request->cache->finishRequest(*request); });
}

void TextureCache::finishRequest(const LoadRequest& request) {
    if (!_loader) return;  // The cache was closed meanwhile.
    Texture2D* texture = takeTexture(request);
    if (request.callback) request.callback(texture);
}

/// The texture that a request leads to, or null. A file asked for several times becomes one texture.
Texture2D* TextureCache::takeTexture(const LoadRequest& request) {
    const char* path = request.path.c_str();
    Texture2D* cached = _textures.at(request.path);
    const bool isPlaceholder = cached && cached == request.placeholder;
    if (!request.image) {
        if (request.placeholder) request.placeholder->markFailed();
        if (cached && !isPlaceholder) return cached;
        if (cached)
            logError("addImageAsyncCallBack: texture should loadSuccess = %s", path);
        else
            logDebugError("Engine: failed to call TextureCache::addImageAsync(%s)", path);
        _textures.erase(request.path);
        return nullptr;
    }
    if (cached && !request.placeholder) return cached;

    // Whoever holds the placeholder waits for its picture, even when the cache let go of it meanwhile.
    const auto texture = request.placeholder ? request.placeholder : RefPtr<Texture2D>::adopt(new Texture2D);
    const bool filled = fillTexture(*texture, *request.image, request.options.format);
    if (cached && !isPlaceholder) {
        logDebug("addImageAsyncCallBack: texture already in cache = %s", path);
        return cached;
    }
    if (!filled) {
        logDebugError("Engine: initWithImageAsync err=%d, name=%s\n", texture->getErrorCode(), path);
        _textures.erase(request.path);
        return nullptr;
    }
    _textures.insert(request.path, texture);
    return texture;
}

void TextureCache::waitForQuit() {
    _loader.reset();
    const std::lock_guard lock(_requestMutex);
    _requests.clear();
}

}  // namespace engine
