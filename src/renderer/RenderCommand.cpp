#include "renderer/RenderCommand.h"

namespace engine {

void RenderCommand::init(float order, const Mat4&, uint32_t flags) {
    globalOrder = order;
    noDepthTest = flags & FLAG_NO_DEPTH_TEST;
    is3D = flags & (FLAG_3D | FLAG_NO_DEPTH_TEST);
    if (!is3D) depth = 0;
}

}  // namespace engine
