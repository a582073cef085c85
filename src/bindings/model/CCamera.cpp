#include <bit>

#include "bindings/model/modelArguments.h"
#include "math/AABB.h"
#include "math/Matrix.h"
#include "model/props/SkyboxBrush.h"
#include "renderer/targets/FrameBuffer.h"
#include "renderer/textures/PixelFormatOverride.h"
#include "scene/ViewportCamera.h"

namespace engine {

static Owned<Camera> createPerspective(float fieldOfView, float aspect, float near, float far) {
    return {Camera::createPerspective(fieldOfView, aspect, near, far)};
}

static Owned<Camera> createOrthographic(Size size, float near, float far, Opt<float> left, Opt<float> bottom) {
    return {Camera::createOrthographic(left, left + size.width, bottom, bottom + size.height, near, far)};
}

static bool initPerspective(Camera& camera, float fieldOfView, float aspect, float near, float far) {
    return camera.initPerspective(fieldOfView, aspect, near, far);
}

static bool initOrthographic(Camera& camera, Size size, float near, float far, Opt<float> left, Opt<float> bottom) {
    return camera.initOrthographic(left, left + size.width, bottom, bottom + size.height, near, far);
}

static PyObject* project(Camera& camera, Vec3 world, Opt<bool> fast, Opt<bool> withDepth) {
    const Vec3 point = camera.project(world, fast);
    return withDepth ? toScript(point) : toScript(Vec2(point.x, point.y));
}

static bool setSkybox(Camera& camera, const char* positiveX, const char* negativeX, const char* positiveY,
                      const char* negativeY, const char* positiveZ, const char* negativeZ, Opt<int, -1> format) {
    const PixelFormatOverride override(format);
    SkyboxBrush* brush =
        SkyboxBrush::create(TextureCube::create(positiveX, negativeX, positiveY, negativeY, positiveZ, negativeZ));
    if (brush) camera.setBackgroundBrush(brush);
    return brush;
}

static constexpr ScriptMethod cameraMethods[] = {
    function<createPerspective>("CreatePerspective(fieldOfView, aspect, near, far)"),
    function<createOrthographic>("CreateOrthographic(width, height, near, far)", "left", "bottom"),
    method<"Camera", "InitPerspective", initPerspective>("InitPerspective(fieldOfView, aspect, near, far)"),
    method<"Camera", "InitOrthographic", initOrthographic>("InitOrthographic(width, height, near, far)", "left",
                                                           "bottom"),
    method<"Camera", "SetProjectionMartix",
           [](Camera& camera, Matrix* matrix) {
               if (matrix) camera.setProjectionMatrix(matrix->value);
           }>("SetProjectionMartix(matrix)"),
    method<"Camera", "SetCameraFlag", [](Camera& camera, int bit) { camera.setCameraFlag(flagOfBit(bit)); }>(
        "SetCameraFlag(camera)"),
    method<"Camera", "GetCameraFlag",
           [](Camera& camera) { return std::countr_zero(camera.getCameraFlag() | 1u << 9); }>("GetCameraFlag"),
    method<"Camera", "LookAt", [](Camera& camera, Vec3 target, Vec3 up) { camera.lookAt(target, up); }>(
        "LookAt(x, y, z, upX, upY, upZ)"),
    method<"Camera", "Project", project>("Project(x, y, z)", "fast", "getZ"),
    method<"Camera", "Unproject",
           [](Camera& camera, Size viewport, Vec3 point, Opt<bool> fast) {
               return camera.unproject(viewport, point, fast);
           }>("Unproject(width, height, x, y, z)", "fast"),
    method<"Camera", "IsVisibleInFrustum",
           [](Camera& camera, Vec3 min, Vec3 max) {
               return camera.isVisibleInFrustum({min, max});
           }>("IsVisibleInFrustum(minX, minY, minZ, maxX, maxY, maxZ)"),
    method<"Camera", "IsSphereVisibleInFrustum",
           [](Camera& camera, Vec3 center, float radius) { return camera.isSphereVisibleInFrustum(center, radius); }>(
        "IsSphereVisibleInFrustum(x, y, z, radius)"),
    method<"Camera", "SetDepthTest", [](Camera& camera, bool on) { camera.setDepthTest(on); }>("SetDepthTest(enabled)"),
    method<"Camera", "IsDepthTest", [](Camera& camera) { return camera.isDepthTest(); }>("IsDepthTest"),
    method<"Camera", "SetClearDepthBufferBeforeRender",
           [](Camera& camera, bool on) { camera.setClearDepthBeforeRender(on); }>(
        "SetClearDepthBufferBeforeRender(enabled)"),
    method<"Camera", "SetOrder", [](Camera& camera, int order) { camera.setOrder(static_cast<signed char>(order)); }>(
        "SetOrder(order)"),
    method<"Camera", "SetSkyboxBackground", setSkybox>(
        "SetSkyboxBackground(positiveX, negativeX, positiveY, negativeY, positiveZ, negativeZ)", "pixelFormat"),
    method<"Camera", "SetFrameBuffer",
           [](Camera& camera, experimental::FrameBuffer* target) { camera.setFrameBuffer(target); }>(
        "SetFrameBuffer(frameBuffer)"),
    method<"Camera", "SetViewport",
           [](Camera& camera, Vec2 corner, Size size) {
               camera.setViewport({corner.x, corner.y, size.width, size.height});
           }>("SetViewport(x, y, width, height)"),
};

extern ScriptType cCamera;
ScriptType cCamera{
    .name = "CCamera",
    .wraps = &scriptTypeOf<Camera>,
    .methods = cameraMethods,
    .ancestor = &cNode,
    .creator = creator<[](AnyArguments) { return Camera::create(); }>(),
};

extern ScriptType cViewportCamera;
ScriptType cViewportCamera{
    .name = "CViewportCamera",
    .wraps = &scriptTypeOf<ViewportCamera>,
    .ancestor = &cCamera,
    .creator = creator<[](AnyArguments) { return ViewportCamera::create(); }>(),
};

}  // namespace engine
