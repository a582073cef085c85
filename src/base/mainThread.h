#pragma once

namespace engine {

/// Names the calling thread the main one. Until somebody does, the first thread that asks is it.
void setMainThread();
bool isMainThread();

}  // namespace engine
