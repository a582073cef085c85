#pragma once

#include <string>

#include "renderer/image/PixelFormat.h"

namespace engine {

class Texture2D;

// Games may ship their textures in another format than PNG, while data files go on naming PNG files. These look for a
// texture in the game's own format and in PNG. Main thread only.

/// With its point; ".png" at first.
const std::string& GetDefaultTextureExt();
/// The point may be left out; an empty text means ".png".
void SetDefaultTextureExt(const std::string& extension);
/// The extension begins at the last point of the file's name. The new one may come without its point.
std::string ReplaceFileExt(const std::string& path, const std::string& extension);

/// From the texture cache, which keeps it under this name, or from the file, else from the PNG file beside it. Null
/// when there is neither.
Texture2D* LoadTextureWithDefaultExt(const std::string& name);
/// Tries the game's own format first. The texture is filled later; it leaves the cache when no file can be read.
Texture2D* LoadTextureWithDefaultExtAsync(const std::string& name, PixelFormat format);

}  // namespace engine
