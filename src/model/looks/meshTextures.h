#pragma once

namespace engine {

class Texture2D;

/// The texture itself, or a white one while there is none or its picture is still to come.
Texture2D* orWhite(Texture2D* texture);

/// Lets the texture on this unit wrap in these ways, until `endWrapping`. Its own settings stay: sprites share it.
void wrapTexture(unsigned unit, const Texture2D& texture, unsigned wrapS, unsigned wrapT);
void endWrapping();

}  // namespace engine
