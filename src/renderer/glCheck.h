#pragma once

#include <source_location>

namespace engine {

/// Reports a pending GL error with the place it was found at. Asks GL only while the setting "gl_err_check" is on.
void checkGLError(std::source_location place = std::source_location::current());

/// Logs where GL is in another state than the engine believes. Only in debug builds: it asks GL some fifty times.
#ifdef NDEBUG
inline void checkGLState() {}
#else
void checkGLState();
#endif

unsigned getGLInteger(unsigned name);

/// Logs the difference between what the engine believes of GL and what GL says; true when there is none.
bool sameInGL(const char* what, unsigned believed, unsigned actual);

}  // namespace engine
