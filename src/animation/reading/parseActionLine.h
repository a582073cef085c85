#pragma once

#include "actions/FiniteTimeAction.h"
#include "animation/PartDescription.h"
#include "animation/reading/AnimText.h"

namespace engine::extension {

/// Reads the next line, with those that belong to it, as an action of the part. Null when they give none.
FiniteTimeAction* parseActionLine(AnimText& text, const PartDescription& part);

}  // namespace engine::extension
