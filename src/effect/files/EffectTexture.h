#pragma once

#include <string>

#include "base/RefPtr.h"
#include "renderer/textures/Texture2D.h"

namespace engine {

/// A picture that a file names. Its colours are not multiplied by alpha. A worker may set the path; all else is the
/// main thread's.
class EffectTexture {
public:
    EffectTexture() = default;
    /// The message for a picture that can't be loaded, with "%s" for the path.
    explicit EffectTexture(const char* failure) : _failure(failure) {}

    void setPath(std::string path) { _path = std::move(path); }
    const std::string& getPath() const { return _path; }

    /// Does nothing without a path, nor a second time.
    void load(bool async);
    /// True when there is nothing to wait for: the picture is there, or will never come.
    bool isSettled();
    /// Null when it couldn't be loaded.
    Texture2D* get() const { return _texture; }

private:
    void giveUp();

    const char* _failure = nullptr;
    std::string _path;
    RefPtr<Texture2D> _texture;
    bool _hasFailed = false;
};

}  // namespace engine
