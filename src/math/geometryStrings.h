#pragma once

#include <string>

#include "math/Rect.h"

namespace engine {

// Geometry as property lists write it. A text of another form gives zero.

/// "{x,y}"
Vec2 PointFromString(const std::string& text);
/// "{width,height}"
Size SizeFromString(const std::string& text);
/// "{{x,y},{width,height}}"
Rect RectFromString(const std::string& text);

}  // namespace engine
