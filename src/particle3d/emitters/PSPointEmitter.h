#pragma once

#include "particle3d/emitters/PSEmitter.h"

namespace engine {

/// All particles begin at the emitter.
class PSPointEmitter : public PSEmitter {};

}  // namespace engine
