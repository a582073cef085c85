#pragma once

#include <cstdint>

namespace engine {

/// What a draw finds switched on, as 0 or 1, and chosen, in GL's own numbers.
enum class DrawSetting { BLEND, CULL_FACE, DEPTH_TEST, DEPTH_WRITE, CULL_FACE_SIDE, DEPTH_FUNCTION, COUNT };

}  // namespace engine

/// What GL has bound and set: program, textures, blend factors, draw settings, vertex array and attribute arrays. Every
/// request is compared with the last one, and only a change reaches GL. GL is never asked, so nothing else may change
/// these. Names and enums are GL's own numbers.
namespace engine::GLStateCache {

/// Forgets all, as after foreign GL code, and resets the matrix stacks. The attribute arrays are switched off in GL
/// too: one left on would let the next draw read a buffer that is gone.
void invalidateStateCache();

void useProgram(unsigned program);
void deleteProgram(unsigned program);

void set(DrawSetting setting, unsigned value);
/// The value that was last asked for.
unsigned get(DrawSetting setting);
/// Each setting reaches GL again at the next request.
void forgetDrawSettings();

void blendFunc(unsigned source, unsigned destination);
void reapplyBlendFunc();
/// While set, what is blended by its straight alpha leaves the right alpha behind, for a target that is shown as a
/// premultiplied picture later. Returns what was set before.
bool setTargetPremultiplied(bool premultiplied);

/// On unit 0, which is the active one afterwards even if it had the texture already: GL calls that change or read "the
/// bound texture" mean this one.
void bindTexture2D(unsigned texture);
void bindTexture2DN(unsigned unit, unsigned texture);
/// The target is GL_TEXTURE_2D or GL_TEXTURE_CUBE_MAP.
void bindTextureN(unsigned unit, unsigned texture, unsigned target);
/// Takes GL_TEXTURE0 + unit.
void activeTexture(unsigned unitEnum);
void deleteTexture(unsigned texture);
void deleteTextureN(unsigned unit, unsigned texture);
/// For a name that is given up without being deleted.
void forgetTexture(unsigned texture);

/// Does nothing while vertex arrays are switched off, except that 0 always unbinds.
void bindVAO(unsigned vertexArray);
void deleteVAO(unsigned vertexArray);
/// Unbinds the vertex array and enables exactly the attribute arrays of the mask (GLProgram::MASK_...).
void enableVertexAttribs(uint32_t mask);

/// Called where the projection changes. No projection is cached, so there is nothing to do yet.
inline void setProjectionMatrixDirty() {}

/// Compares the cache with GL itself and logs each difference; true when there is none. Slow: for tests and debug
/// builds.
bool matchesGL();

}  // namespace engine::GLStateCache
