#pragma once

namespace engine {

/// Names the calling thread the main one. Until somebody does, the first thread that asks is it.
void setMainThread();
bool isMainThread();
/// Before anything is made or drawn with OpenGL, which does nothing on another thread and doesn't say so. It throws
/// there: the script's thread gets a RuntimeError, and no cache gets an object without buffers.
void requireMainThread();

}  // namespace engine
