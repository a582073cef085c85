#pragma once

namespace engine {

/// Makes a GL render buffer of a GL format; 0, with a log line, when that fails.
unsigned makeRenderBuffer(unsigned format, unsigned width, unsigned height);
void deleteRenderBuffer(unsigned buffer);

}  // namespace engine
