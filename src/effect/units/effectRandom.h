#pragma once

namespace engine {

// Main thread only.

/// From the lower to the higher of the two, both included.
int RandomInRange(int a, int b);
/// From 0 up to 1.
float randomShare();

}  // namespace engine
