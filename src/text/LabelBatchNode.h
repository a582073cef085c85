#pragma once

#include <optional>

#include "math/BlendFunc.h"
#include "scene/Node.h"

namespace engine {

class Label;

/// Keeps labels together. Those of one font lie next to each other in the drawing order, so the renderer draws all of
/// them in one go.
class LabelBatchNode : public Node {
public:
    /// The label becomes its first child.
    static LabelBatchNode* create(Label* first = nullptr);

    /// For its labels and theirs, also those that come later. Until one is set, each blends as its font needs it.
    void setBlendFunc(const BlendFunc& blend) { _blend = blend; }
    BlendFunc getBlendFunc() const { return _blend.value_or(BlendFunc::ALPHA_NON_PREMULTIPLIED); }

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

private:
    std::optional<BlendFunc> _blend;
};

}  // namespace engine
