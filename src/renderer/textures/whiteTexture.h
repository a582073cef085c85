#pragma once

namespace engine {

class Texture2D;

/// What every sprite without a picture shows. Null when GL fails. Main thread only.
Texture2D* whiteTexture();
/// Scripts may reach it through such a sprite; what they changed would change in all of them.
bool isWhiteTexture(const Texture2D& texture);

}  // namespace engine
