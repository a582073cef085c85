#pragma once

namespace engine {

class Texture2D;
struct TextureSampling;

/// The texture itself, or a white one while there is none or its picture is still to come.
Texture2D* orWhite(Texture2D* texture);

/// Samples the texture on this unit in this way, until `endSampling`. Its own settings stay: others may share it.
void beginSampling(unsigned unit, const Texture2D& texture, const TextureSampling& sampling);
void endSampling();

}  // namespace engine
