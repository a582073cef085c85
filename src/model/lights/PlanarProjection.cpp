#include "model/lights/PlanarProjection.h"

#include <cmath>

#include "model/lights/GlobalEffectManager.h"
#include "model/lights/lights.h"

namespace engine {

std::optional<PlanarProjection> PlanarProjection::of(const ShadowCasting& casting) {
    const GlobalEffectManager& effects = *GlobalEffectManager::getInstance();
    const DirectionLight* light = effects.getPlanarLight();
    if (!light) return std::nullopt;
    Ground ground = effects.getGround();
    if (casting.groundHeight != ShadowCasting::NO_HEIGHT) ground.height = casting.groundHeight;
    const Vec3 direction = light->getDirectionInWorld().getNormalized(), normal = ground.getNormal();
    const float approach = direction.dot(normal);
    if (!(std::abs(approach) > 1e-3f)) return std::nullopt;

    PlanarProjection projection;
    const Vec4& way = projection.wayToGround = Vec4(-normal.x, -normal.y, -normal.z, ground.height) * (1 / approach);
    // The offsets go along the two axes that lie in the ground.
    const Vec3 offset = Ground::unitOf(ground.axis == 0 ? 1 : 0) * casting.offsetX +
                        Ground::unitOf(ground.axis == 2 ? 1 : 2) * casting.offsetZ;
    const Vec3 columns[] = {Ground::unitOf(0) + direction * way.x, Ground::unitOf(1) + direction * way.y,
                            Ground::unitOf(2) + direction * way.z, offset + direction * way.w};
    for (int i = 0; i < 4; ++i) projection.toGround.setColumn(i, columns[i].x, columns[i].y, columns[i].z, i == 3);
    return projection;
}

}  // namespace engine
