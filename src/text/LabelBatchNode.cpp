#include "text/LabelBatchNode.h"

#include "base/autoreleased.h"
#include "text/Label.h"

namespace engine {

LabelBatchNode* LabelBatchNode::create(Label* first) {
    auto* node = autoreleased(new LabelBatchNode);
    if (first) node->addChild(first);
    return node;
}

static void blendLabelsOf(Node& parent, const BlendFunc& blend) {
    for (Node* child : parent.getChildren()) {
        auto* label = dynamic_cast<Label*>(child);
        if (!label) continue;
        if (label->getBlendFunc() != blend) label->setBlendFunc(blend);
        blendLabelsOf(*label, blend);
    }
}

void LabelBatchNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (_blend) blendLabelsOf(*this, *_blend);
    Node::visit(renderer, parentTransform, parentFlags);
}

}  // namespace engine
