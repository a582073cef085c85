#pragma once

#include "drawing/GridBase.h"
#include "math/Rect.h"
#include "scene/Node.h"
#include "scene/NodeGroup.h"

namespace engine {

/// Draws its children through a grid, which actions deform. Without an active grid they are drawn as ever.
class NodeGrid : public Node {
public:
    static NodeGrid* create(const Rect& gridRect = {});

    /// A node from elsewhere that is drawn through the grid too, below the children.
    void setTarget(Node* target) { _gridTarget = target; }
    void setGrid(GridBase* grid) { _nodeGrid = grid; }
    GridBase* getGrid() const { return _nodeGrid; }
    /// Where the grid lies; zero when it has the window's size.
    const Rect& getGridRect() const { return _gridRect; }

    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    explicit NodeGrid(const Rect& gridRect) : _gridRect(gridRect), _group(*this, NodeGroup::everyOrder) {}

private:
    RefPtr<Node> _gridTarget;
    RefPtr<GridBase> _nodeGrid;
    Rect _gridRect;
    NodeGroup _group;
};

}  // namespace engine
