#pragma once

#include "base/Ref.h"

namespace engine {

class Node;

/// Applies the value of a signal to one property of the node that runs it.
class ActionUpdateProtocol : public Ref {
public:
    virtual void applyValue(Node& target, float value) = 0;
};

}  // namespace engine
