#pragma once

#include <gmock/gmock.h>

#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/Configuration.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "model/Sprite3D.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/targets/FrameBuffer.h"
#include "renderer/targets/RenderTarget.h"
#include "renderer/textures/imageLoading.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "support/GLTest.h"
#include "support/GltfFile.h"
#include "support/files.h"
#include "support/tempFolder.h"

namespace engine {

inline void PrintTo(const Vec3& v, std::ostream* out) {
    *out << "(" << v.x << ", " << v.y << ", " << v.z << ")";
}

MATCHER_P3(IsAt, x, y, z, "") {
    return arg.distance(Vec3(x, y, z)) < 0.02f;
}

/// Each channel at most 3 off.
MATCHER_P(IsColor, wanted, "") {
    *result_listener << std::hex << "0x" << arg;
    for (const int shift : {0, 8, 16}) {
        if (std::abs(int(arg >> shift & 0xFF) - int(wanted >> shift & 0xFF)) > 3) return false;
    }
    return true;
}

/// A running scene. Its camera looks along -z at a square of 64 x 64 around the origin, a pixel for each unit.
class ModelTest : public GLTest {
protected:
    static constexpr int size = 64;

    void SetUp() override {
        using namespace experimental;
        director->setWinSize({size, size});
        director->getRenderer()->initGLView();
        director->setProjection(Director::PROJECTION_2D);
        target = FrameBuffer::create(0, size, size);
        target->attachRenderTarget(RenderTarget::create(size, size));
        target->attachDepthStencilTarget(RenderTargetDepthStencil::create(size, size));
        target->applyFBO();
        Camera::setDefaultViewport({0, 0, size, size});
        scene = Scene::create();
        director->runWithScene(scene);
        director->updateWithoutDrawing();
        camera = scene->getDefaultCamera();
        camera->initOrthographic(-32, 32, -32, 32, 0, 200);
        camera->setPosition3D({0, 0, 100});
    }
    void TearDown() override {
        target->restoreFBO();
        director->reset();
        director->initValues();
        EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
    }

    /// Writes the file and gives its path.
    static std::string file(const std::string& name, const std::string& content) {
        writeFile(tempFolder() + name, content);
        return tempFolder() + name;
    }
    static std::string armFile() { return file("arm.glb", GltfFile::arm()); }
    /// The mesh "square", of 32 x 32, with this material.
    static std::string squareFile(const std::string& material = "{}") {
        static int number = 0;
        GltfFile gltf;
        const std::string attributes = gltf.square(32);
        return file(
            "square" + std::to_string(++number) + ".c3b",
            gltf.binary(R"("nodes":[{"name":"square","mesh":0}],"materials":[)" + material +
                        R"(],"meshes":[{"primitives":[{"mode":5,"material":0,"attributes":{)" + attributes + "}}]}]"));
    }
    /// A cube around the origin, with normals that point away from it.
    static Sprite3D* makeCube(float side) {
        MeshData mesh;
        for (int i = 0; i < 8; ++i) {
            mesh.normals.push_back(Vec3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1).getNormalized());
            mesh.positions.push_back(mesh.normals.back() * (side * std::sqrt(3.0f) / 2));
        }
        mesh.indices = {4, 5, 7, 4, 7, 6, 1, 0, 2, 1, 2, 3, 5, 1, 3, 5, 3, 7,
                        0, 4, 6, 0, 6, 2, 6, 7, 3, 6, 3, 2, 0, 1, 5, 0, 5, 4};
        Sprite3D* cube = Sprite3D::create();
        cube->initWithMeshData(mesh, nullptr, "cube");
        return cube;
    }
    /// Pixels as 0xAABBGGRR, the upper line first.
    static RefPtr<Texture2D> makeTexture(int width, const std::vector<uint32_t>& pixels, bool premultiplied = false) {
        auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
        const int height = static_cast<int>(pixels.size()) / width;
        texture->initWithData(pixels.data(), pixels.size() * 4, PixelFormat::RGBA8888, width, height,
                              Size(width, height));
        texture->setAliasTexParameters();
        texture->setPremultipliedAlpha(premultiplied);
        return texture;
    }

    template <typename Kind>
    Kind* add(Kind* node, const Vec3& position = {}) {
        scene->addChild(node);
        node->setPosition3D(position);
        return node;
    }
    Sprite3D* add(const std::string& path, const Vec3& position = {}) { return add(Sprite3D::create(path), position); }

    void pass(float seconds) { director->getScheduler()->update(seconds); }
    void finishLoads() {
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        performAllWaitingWork();
    }
    static void endFrame() {
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
    }

    /// Draws the scene and gives 0xRRGGBB at this place, counted from the middle of the picture.
    uint32_t pixel(int x = 0, int y = 0) {
        target->clearFBO(false);
        director->getRenderer()->drawnBatches = 0;
        scene->render(director->getRenderer());
        uint8_t color[4];
        glReadPixels(size / 2 + x, size / 2 + y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, color);
        return color[0] << 16 | color[1] << 8 | color[2];
    }
    uint32_t pixelOf(const Vec3& world) {
        const Vec3 place = camera->project(world);
        return pixel(static_cast<int>(place.x) - size / 2, static_cast<int>(place.y) - size / 2);
    }

    Director* director = Director::getInstance();
    RefPtr<experimental::FrameBuffer> target;
    Scene* scene = nullptr;
    Camera* camera = nullptr;
};

}  // namespace engine
