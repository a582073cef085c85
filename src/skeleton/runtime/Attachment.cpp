#include "skeleton/runtime/Attachment.h"

#include "skeleton/runtime/BoneTransform.h"

namespace engine::spine {

Vec2 Attachment::toBoneSpace(const Vec2& fromCenter) const {
    const Size& original = region->originalSize;
    if (original.width == 0 || original.height == 0) return position;
    const Vec2 stretched(fromCenter.x * size.width / original.width * scale.x,
                         fromCenter.y * size.height / original.height * scale.y);
    return position + turned(stretched, rotation);
}

}  // namespace engine::spine
