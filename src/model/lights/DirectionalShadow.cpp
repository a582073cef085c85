#include "model/lights/DirectionalShadow.h"

#include <algorithm>
#include <cmath>

#include "math/AABB.h"
#include "model/lights/GlobalEffectManager.h"
#include "model/lights/lights.h"
#include "renderer/GraphicsCard.h"
#include "renderer/targets/FrameBuffer.h"
#include "renderer/targets/RenderTarget.h"
#include "renderer/targets/RenderTargetDepthTexture.h"

namespace engine {

using namespace experimental;

static constexpr unsigned short lightCameraFlag = 1 << 13;

DirectionalShadow::DirectionalShadow(const DirectionLight* light, const Size& size) : light(light) {
    const float largest = static_cast<float>(GraphicsCard::getInstance()->getMaxTextureSize());
    if (!(size.width >= 1 && size.height >= 1)) return;
    initShadowCamera(static_cast<unsigned>(std::min(size.width, largest)),
                     static_cast<unsigned>(std::min(size.height, largest)));
}

void DirectionalShadow::initShadowCamera(unsigned width, unsigned height) {
    FrameBuffer* target = FrameBuffer::create(0, width, height);
    const bool hasDepthTextures = GraphicsCard::getInstance()->supportsOESDepthTexture();
    if (!hasDepthTextures || !target->attachRenderTarget(RenderTargetDepthTexture::create(width, height))) {
        if (!target->attachRenderTarget(RenderTarget::create(width, height))) return;
        target->attachDepthStencilTarget(RenderTargetDepthStencil::create(width, height));
    }
    target->getRenderTarget()->getTexture()->setAliasTexParameters();
    target->setClearColor(Color4F::WHITE);
    lightCamera = Camera::create();
    lightCamera->setCameraFlag(lightCameraFlag);
    lightCamera->setFrameBuffer(target);
}

Texture2D* DirectionalShadow::getTexture() const {
    return lightCamera->getFrameBuffer()->getRenderTarget()->getTexture();
}

bool DirectionalShadow::isPacked() const {
    return lightCamera->getFrameBuffer()->getRenderTarget()->getType() != RenderTargetBase::Type::DEPTH_TEXTURE;
}

DirectionalShadow::Setting DirectionalShadow::getSetting() const {
    const GlobalEffectManager* effects = GlobalEffectManager::getInstance();
    return {light->getDirectionInWorld().getNormalized(), effects->getGround(), effects->getShadowDrawDistance()};
}

static Vec3 positionOf(const Camera& camera) {
    return Vec3(camera.getCachedWorldMatrix().m + 12);
}

bool DirectionalShadow::update(Camera& mainCamera) {
    needsFit = false;
    const float height = _setting.ground.getHeightOf(positionOf(mainCamera));
    const bool slides = !isOutdated() && std::abs(height - _cameraHeight) <= 1 &&
                        std::ranges::equal(mainCamera.getProjectionMatrix().m, _projection.m);
    if (!slides) return valid = fit(mainCamera);

    Vec3 center;
    mainCamera.getCachedWorldMatrix().transformPoint(_centerInView, &center);
    lightCamera->setPosition3D(center - _setting.direction * _lightDistance);
    return true;
}

namespace {

/// The line of sight through a corner of the view.
struct Sight {
    Sight(Camera& camera, float x, float y)
        : near(camera.unproject({1, 1}, {x, y, 0})), far(camera.unproject({1, 1}, {x, y, 1})) {}

    std::optional<Vec3> meet(const Ground& ground) const {
        const float way = ground.getHeightOf(near) / (ground.getHeightOf(near) - ground.getHeightOf(far));
        return std::isfinite(way) && way > 0 ? std::optional(near.lerp(far, way)) : std::nullopt;
    }

    Vec3 near, far;
};

}  // namespace

std::optional<DirectionalShadow::Corners> DirectionalShadow::findGround(Camera& mainCamera) const {
    const Ground& ground = _setting.ground;
    const Vec3 eye = positionOf(mainCamera);
    const std::optional<Vec3> left = Sight(mainCamera, 0, 0).meet(ground), right = Sight(mainCamera, 1, 0).meet(ground);
    if (!left && !right) return std::nullopt;
    const Vec3 bottomLeft = left ? *left : *right, bottomRight = right ? *right : *left;

    const float nearest = std::min(eye.distance(bottomLeft), eye.distance(bottomRight));
    const float distance = _setting.drawDistance;
    const float range = distance <= nearest ? (nearest - distance) * 1.4f + 2 * nearest : nearest + distance;
    const auto topCorner = [&](float x) {
        const Sight sight(mainCamera, x, 1);
        const std::optional<Vec3> hit = sight.meet(ground);
        if (hit && eye.distance(*hit) <= range) return *hit;
        return ground.drop(sight.near.lerp(sight.far, range / std::max(1.0f, mainCamera.getFarPlane())));
    };
    return Corners{bottomLeft, bottomRight, topCorner(1), topCorner(0)};
}

bool DirectionalShadow::fit(Camera& mainCamera) {
    _setting = getSetting();
    _projection = mainCamera.getProjectionMatrix();
    _cameraHeight = _setting.ground.getHeightOf(positionOf(mainCamera));
    std::optional<Corners> found = findGround(mainCamera);
    if (!found) return false;
    Corners& corners = *found;

    distanceChanged = true;
    _lightDistance = positionOf(mainCamera).distance(corners[2].lerp(corners[3], 0.5f)) - mainCamera.getNearPlane();
    const Vec3 center = corners[0].lerp(corners[2], 0.5f);
    mainCamera.getCachedViewMatrix().transformPoint(center, &_centerInView);
    lightCamera->setPosition3D(center - _setting.direction * _lightDistance);
    const bool isUpright = std::abs(_setting.direction.y) > 0.999f;
    lightCamera->lookAt(center, isUpright ? Vec3(0, 0, -1) : Vec3(0, 1, 0));

    for (Vec3& corner : corners) lightCamera->getViewMatrix().transformPoint(&corner);
    AABB box(corners[0], corners[0]);
    box.updateMinMax(corners.data(), static_cast<int>(corners.size()));
    if (!(box.min.x < box.max.x && box.min.y < box.max.y)) return false;
    constexpr float margin = 10, near = 10;
    return lightCamera->initOrthographic(box.min.x - margin, box.max.x + margin, box.min.y - margin, box.max.y + margin,
                                         near, 2 * _lightDistance);
}

}  // namespace engine
