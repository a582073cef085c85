#include "model/files/modelLoading.h"

#include <memory>

#include "base/AsyncTaskPool.h"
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
    const PixelFormat format = Texture2D::getDefaultAlphaPixelFormat();
    const auto file = std::make_shared<std::optional<ModelFile>>();
    const auto work = [file, format, read = std::move(read)] {
        *file = read();
        if (!*file) return;
        for (PictureData& picture : (*file)->pictures) picture.image = decodePicture(picture, format);
    };
    loadForThisGame(work, [file, format, done = std::move(done)] { done(*file, format); });
}

RefPtr<Image> decodePicture(const PictureData& picture, PixelFormat format) {
    constexpr bool premultiply = false;
    if (picture.embedded.empty()) {
        return decodeImage(picture.filename, {.format = format, .premultiplyAlpha = premultiply});
    }
    auto image = RefPtr<Image>::adopt(new Image);
    const auto* bytes = reinterpret_cast<const unsigned char*>(picture.embedded.data());
    return image->initWithImageData(bytes, std::ssize(picture.embedded), false, premultiply) ? image : nullptr;
}

}  // namespace engine
