#pragma once

#include "base/Ref.h"

namespace engine {

class Node;

/// Catches what a NodeGrid draws, and draws it again, deformed.
class GridBase : public Ref {
public:
    bool isActive() const { return _active; }
    void setActive(bool active) { _active = active; }

    /// The Director's matrices, for the nodes that are caught.
    virtual void set2DProjection() = 0;
    /// These two run while the frame is drawn, before and after what is caught.
    virtual void beforeDraw() = 0;
    virtual void afterDraw(Node* node) = 0;

private:
    bool _active = false;
};

}  // namespace engine
