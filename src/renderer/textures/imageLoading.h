#pragma once

#include <functional>
#include <string>

#include "base/RefPtr.h"
#include "renderer/image/PixelFormat.h"

namespace engine {

class Image;
class Texture2D;

/// How a file becomes a picture in memory.
struct ImageOptions {
    /// What the texture will want: converted by whoever decodes.
    PixelFormat format = PixelFormat::AUTO;
    /// Half the sides.
    bool lowResolution = false;
    bool premultiplyAlpha = true;
};

/// Null when the file can't be read. For any thread.
RefPtr<Image> decodeImage(const std::string& fullPath, const ImageOptions& options);

/// For what a worker has made ready: runs on the main thread, one after the other. A frame does only as much of it as
/// it has time for, and at least one piece. What `work` holds is let go there too.
void performInSpareTime(std::function<void()> work);
/// All of it now, however long it takes.
void performAllWaitingWork();

/// Calls `decode` on a worker, then `done` on the main thread as above.
void loadInBackground(std::function<RefPtr<Image>()> decode, std::function<void(const Image*)> done);

/// The texture takes ETC pictures as RGB888 and remembers where they keep their alpha.
bool fillTexture(Texture2D& texture, const Image& image, PixelFormat format);

}  // namespace engine
