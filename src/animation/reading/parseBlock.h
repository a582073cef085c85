#pragma once

#include <memory>

#include "animation/reading/AnimText.h"

namespace engine::extension {

class COneAnim;

/// Reads the next block, with the blocks inside it, and makes its part. Null where no block begins, and for one that
/// the text ends in.
std::unique_ptr<COneAnim> parseBlock(AnimText& text, int loadFlags, int depth = 0);

}  // namespace engine::extension
