#include "model/files/modelLoading.h"

#include <memory>

#include "base/AsyncTaskPool.h"
#include "base/Configuration.h"
#include "renderer/image/Image.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Director.h"

namespace engine {

/// Counts the games of this process.
static unsigned currentGame() {
    static unsigned game = (Director::addResetStep(ResetStep::SCENES, [] { ++game; }), 0);
    return game;
}

void loadForThisGame(std::function<void()> work, std::function<void()> done) {
    // Moved on, not copied: `done` may hold what only the main thread may drop.
    auto task = [game = currentGame(), work = std::move(work), done = std::move(done)]() mutable {
        work();
        performInSpareTime([game, done = std::move(done)] {
            if (game == currentGame()) done();
        });
    };
    AsyncTaskPool::getInstance()->enqueue(AsyncTaskPool::TaskType::IO, std::move(task));
}

void afterEarlierLoads(std::function<void()> done) {
    loadForThisGame([] {}, std::move(done));
}

void loadModelForThisGame(std::function<std::optional<ModelFile>()> read,
                          std::function<void(std::optional<ModelFile>&, PixelFormat)> done) {
    const ImageOptions options = getPictureOptions(Texture2D::getDefaultAlphaPixelFormat());
    const auto file = std::make_shared<std::optional<ModelFile>>();
    const auto work = [file, options, read = std::move(read)] {
        *file = read();
        if (!*file) return;
        for (PictureData& picture : (*file)->pictures) picture.image = decodePicture(picture, options);
    };
    loadForThisGame(work, [file, options, done = std::move(done)] { done(*file, options.format); });
}

RefPtr<Image> decodePicture(const PictureData& picture, const ImageOptions& options) {
    if (picture.embedded.empty()) return decodeImage(picture.filename, options);
    auto image = RefPtr<Image>::adopt(new Image);
    const auto* bytes = reinterpret_cast<const unsigned char*>(picture.embedded.data());
    // No sprite shares it, and an opaque mesh needs the colours of its clear pixels too.
    const bool premultiply = false;
    return image->initWithImageData(bytes, std::ssize(picture.embedded), false, premultiply) ? image : nullptr;
}

ImageOptions getPictureOptions(PixelFormat format) {
    return {.format = format, .premultiplyAlpha = Configuration::getInstance()->isImageNeedPremultipliedAlpha()};
}

}  // namespace engine
