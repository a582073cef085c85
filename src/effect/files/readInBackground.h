#pragma once

#include <memory>
#include <string>

#include "base/AsyncTaskPool.h"
#include "files/FileUtils.h"

namespace engine {

/// A worker reads the file and calls `parse(text)`, with an empty text for a missing file. The main thread then gets
/// `done(result)`. Until then the result is the worker's alone.
template <typename Parse, typename Done>
void readInBackground(const std::string& name, Parse parse, Done done) {
    FileUtils* files = FileUtils::getInstance();
    const auto result = std::make_shared<decltype(parse(name))>();
    AsyncTaskPool::getInstance()->enqueue(
        AsyncTaskPool::TaskType::IO,
        [=, path = files->fullPathForFilename(name)] { *result = parse(files->getStringFromFile(path)); },
        [=] { done(std::move(*result)); });
}

}  // namespace engine
