#pragma once

#include "base/Data.h"

namespace engine {

/// A half transparent grey disc that fills a square of premultiplied RGBA pixels, to lie behind a mark on a text field.
/// Empty for a side that no picture can have.
Data badgeImage(int side);

}  // namespace engine
