#pragma once

// The only file that brings OpenGL in. State that the state cache mirrors is changed through the cache alone.
#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>
#include <GL/glext.h>
