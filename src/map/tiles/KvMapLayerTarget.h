#pragma once

#include "scene/Node.h"

namespace engine {

class Texture2D;

/// Shows one tile of a map's layer, centred on its position.
class KvMapLayerTarget : public Node {
public:
    explicit KvMapLayerTarget(Texture2D* texture);

    /// A tile far from the view keeps its picture and isn't drawn.
    void setNearView(bool near);
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

private:
    bool _nearView = true;
};

}  // namespace engine
