#pragma once

#include "scene/Node.h"

namespace engine {

/// Keeps labels together. Those of one font lie next to each other in the drawing order, so the renderer draws all of
/// them in one go.
class LabelBatchNode : public Node {
public:
    static LabelBatchNode* create() {
        auto* node = new LabelBatchNode;
        node->autorelease();
        return node;
    }
};

}  // namespace engine
