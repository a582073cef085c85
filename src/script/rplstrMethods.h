#pragma once

namespace engine {

/// Adds the methods that make replaceable strings to str, and lets its own searches see what such strings expand to.
void addReplaceableMethods();

}  // namespace engine
