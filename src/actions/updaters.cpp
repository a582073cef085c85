#include "actions/updaters.h"

#include <cmath>

namespace engine {

static uint8_t toByte(float number) {
    return static_cast<uint8_t>(static_cast<int>(number));
}

void setColorParts(Node& node, const Vec3& color) {
    node.setColor({toByte(color.x), toByte(color.y), toByte(color.z)});
}

void setOpacityNumber(Node& node, float opacity) {
    node.setOpacity(toByte(opacity));
}

void setZOrderNumber(Node& node, float z) {
    node.setLocalZOrder(static_cast<int>(z));
}

void setAngle(Node& node, float angle) {
    const float rest = std::fmod(angle, 360.0f);
    // A whole turn stays one.
    if (angle < 0) {
        angle = rest < 0 ? rest + 360 : 0;
    } else if (angle > 360) {
        angle = rest > 0 ? rest : 360;
    }
    node.setRotation(angle);
}

}  // namespace engine
