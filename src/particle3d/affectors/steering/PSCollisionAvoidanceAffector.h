#pragma once

#include "particle3d/affectors/PSAffector.h"

namespace engine {

/// Scripts may name it, and are tuned to its changing nothing.
class PSCollisionAvoidanceAffector : public PSAffector {
public:
    float radius = 100;
};

}  // namespace engine
