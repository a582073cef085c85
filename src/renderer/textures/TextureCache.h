#pragma once

#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>

#include "base/AsyncTaskPool.h"
#include "base/Map.h"
#include "base/Ref.h"
#include "renderer/image/PixelFormat.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

class Image;
struct ImageOptions;

/// All textures by key, so that a file is decoded once and its texture shared. A file's key is its full path; textures
/// made from other things have the key their maker chose. Main thread only.
///
/// What loads in the background comes as an empty texture first (getName() is 0), or through a callback. Workers decode
/// files; textures are filled here, between the frame's timers and its drawing.
class TextureCache : public Ref {
public:
    using Callback = std::function<void(Texture2D*)>;

    static TextureCache* getInstance();
    static void destroyInstance();
    ~TextureCache() override;
    std::string getDescription() const;

    // --- Files. Null when the file can't be loaded; the cache keeps the texture ---
    Texture2D* addImage(const std::string& file, bool async = false);
    /// In the background when scripts asked the cache for that ("EnableAsync").
    Texture2D* addImage(const std::string& file, PixelFormat format);
    /// `lowResolution` halves the picture.
    Texture2D* addImageEX(const std::string& file, PixelFormat format, bool powerOfTwo, bool lowResolution, bool async);

    // --- Files through the loader thread, the most urgent first. A file that is there already is answered at once ---
    /// The callback gets null when the file can't be loaded; it may be empty.
    void addImageAsync(const std::string& file, Callback callback);
    /// Gives the texture at once; the picture comes later.
    Texture2D* addImageAsyncWithFormat(const std::string& file, bool lowResolution, Callback callback);
    /// Calls callable(texture or None, argument).
    void addImageAsyncForScript(const std::string& file, PyObject* callable, int argument, bool lowResolution);
    /// For the requests made from now on; higher ones are loaded first.
    int getAsyncPriority() const { return _asyncPriority; }
    void setAsyncPriority(int priority) { _asyncPriority = priority; }
    /// Ends the loader thread. What it has not begun is dropped, and nobody is called any more.
    void waitForQuit();

    // --- Other pictures. A texture that has the key already stays and is returned ---
    /// NONE stands for the default format. Null when the texture can't be made.
    Texture2D* addImage(const Image* image, const std::string& key, PixelFormat format = PixelFormat::NONE);
    Texture2D* addUserTexture(Texture2D* texture, const std::string& key);

    // --- By key, or by the name of a file ---
    Texture2D* getTextureForKey(const std::string& key) const;
    /// The texture's key; empty when it isn't here.
    std::string getTextureFilePath(const Texture2D* texture) const;
    void removeTexture(const Texture2D* texture);
    void removeTextureForKey(const std::string& key);
    void removeAllTextures() { _textures.clear(); }
    /// Drops the textures that only the cache holds.
    void removeUnusedTextures();

    // --- Files that have changed. The texture object stays, and so does its picture when the file can't be read ---
    /// Loads a file that isn't here yet.
    bool reloadTexture(const std::string& file);
    void reloadTextureForKey(const std::string& key);
    void reloadTextureForKeyAsync(const std::string& key);
    /// Gives the texture another file's picture and key.
    void rekeyTexture(const std::string& oldKey, const std::string& newFile);

    // --- Reports ---
    std::string getCachedTextureInfo() const;
    /// Logs the memory that each type of owner takes.
    void dumpMemInfo() const;
    void printTextureList() const;

private:
    struct LoadRequest;
    using Textures = Map<std::string, Texture2D*>;

    TextureCache();
    Textures::const_iterator find(const std::string& key) const;
    bool fillNow(const std::string& path, Texture2D& texture, const ImageOptions& options);
    void fillLater(const std::string& path, Texture2D* texture, const ImageOptions& options);

    Texture2D* requestImage(const std::string& file, bool lowResolution, bool needsPlaceholder, Callback callback);
    void enqueueAsyncRequest(std::shared_ptr<LoadRequest> request);
    void loadImage();
    void finishRequest(const LoadRequest& request);
    Texture2D* takeTexture(const LoadRequest& request);

    Textures _textures;
    int _asyncPriority = 0;

    std::mutex _requestMutex;
    std::list<std::shared_ptr<LoadRequest>> _requests;    // in the order in which they are loaded
    std::unique_ptr<AsyncTaskPool::ThreadTasks> _loader;  // made for the first request
};

}  // namespace engine
