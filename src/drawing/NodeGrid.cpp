#include "drawing/NodeGrid.h"

#include "base/autoreleased.h"
#include "scene/Director.h"

namespace engine {

NodeGrid* NodeGrid::create(const Rect& gridRect) {
    return autoreleased(new NodeGrid(gridRect), &NodeGrid::init);
}

void NodeGrid::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!_visible) return;
    // What is caught is drawn flat: it takes no part in the order of 3D things.
    const uint32_t flags = processParentFlags(parentTransform, parentFlags) & (FLAGS_DIRTY_MASK | FLAGS_CAMERA_CHANGED);
    const RefPtr<GridBase> grid = _nodeGrid && _nodeGrid->isActive() ? _nodeGrid.get() : nullptr;
    _group.begin(*renderer, _globalZOrder, parentTransform, flags, [grid] {
        if (grid) grid->beforeDraw();
    });
    _director->pushMatrix(Director::MATRIX_STACK_MODELVIEW);
    _director->loadMatrix(Director::MATRIX_STACK_MODELVIEW, _modelViewTransform);
    _director->pushMatrix(Director::MATRIX_STACK_PROJECTION);
    if (grid) grid->set2DProjection();
    if (_gridTarget) _gridTarget->visit(renderer, _modelViewTransform, flags);
    visitChildren(renderer, flags, isVisitableByVisitingCamera());
    _director->popMatrix(Director::MATRIX_STACK_PROJECTION);
    _group.end(*renderer, [this, grid] {
        if (grid) grid->afterDraw(this);
    });
    _director->popMatrix(Director::MATRIX_STACK_MODELVIEW);
}

}  // namespace engine
