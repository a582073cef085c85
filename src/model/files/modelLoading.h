#pragma once

#include <functional>
#include <optional>

#include "model/files/ModelFile.h"
#include "renderer/textures/imageLoading.h"

namespace engine {

/// Calls `work` on a worker, then `done` on the main thread, unless the game has ended or started over meanwhile.
void loadForThisGame(std::function<void()> work, std::function<void()> done);

/// The same without work of its own: who wants a file that is being loaded waits, and doesn't read it once more.
void afterEarlierLoads(std::function<void()> done);

/// The same for a model: `read` runs on the worker, which decodes the pictures too. `done` also gets the format that
/// was the textures' default at the request.
void loadModelForThisGame(std::function<std::optional<ModelFile>()> read,
                          std::function<void(std::optional<ModelFile>&, PixelFormat)> done);

/// With straight colours: an opaque mesh needs those of its clear pixels too. Null when it can't be read. For any
/// thread.
RefPtr<Image> decodePicture(const PictureData& picture, PixelFormat format);

}  // namespace engine
