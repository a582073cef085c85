#pragma once

#include "animation/PartDescription.h"

namespace engine {
class Node;
}

namespace engine::extension {

/// The node of the part's kind, with what it shows, its size and its blending. Null for a kind that needs no more than
/// a plain node, for particles while they are done without, and for a skeleton that can't be loaded.
Node* makePartNode(const PartDescription& part);

}  // namespace engine::extension
