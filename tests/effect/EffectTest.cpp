#include "EffectTest.h"

#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "effect/drawing/EffectShaderCache.h"
#include "renderer/GLStateCache.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "support/Picture.h"
#include "support/PlainView.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;

void EffectTest::SetUp() {
    director = Director::getInstance();
    director->setOpenGLView(PlainView::ofSize(size, size));
    director->setProjection(Director::PROJECTION_2D);
    Camera::setDefaultViewport({0, 0, size, size});
    scene = Scene::create();
    director->runWithScene(scene);
    director->updateWithoutDrawing();

    root = tempFolder() + testing::UnitTest::GetInstance()->current_test_info()->name();
    EffectShaderCache::getInstance()->setEffectResPath(root);
    write("tex/white.png", Picture{2, 2, std::vector<uint32_t>(4, 0xFFFFFF)}.png());
    write("rs/plain", "1 1 1 5 6 0 0 0 0 0 8 0 1");
}

void EffectTest::TearDown() {
    EXPECT_TRUE(GLStateCache::matchesGL());
    director->reset();
    director->initValues();
    EXPECT_EQ(glGetError(), unsigned(GL_NO_ERROR));
}

std::string EffectTest::block(const Records& records) {
    std::string text = std::to_string(records.size()) + "\n";
    for (const std::string& record : records) text += record + "\n";
    return text;
}

std::string EffectTest::emitter(int type, Records records, const Records& timeline, const std::string& file) {
    records.insert(records.begin(), {"life_aq1rj7t 2000 2000", "total_bvewy08 1 1", "capacity_donbm6v 1 1"});
    return std::to_string(type) + " " + file + " 0 plain\n" + block(records) + block(timeline);
}

std::string EffectTest::write(const std::string& name, const std::string& content) const {
    writeFile(root + "/" + name, content);
    return root + "/" + name;
}

Effect3D* EffectTest::play(const std::string& text, bool reversed) {
    static int count = 0;
    Effect3D* effect = Effect3D::create(write(std::to_string(++count) + ".gfx", text), reversed, false);
    if (!effect) throw std::runtime_error("The effect wasn't loaded: " + text);
    return add(effect);
}

Effect3D* EffectTest::add(Effect3D* effect) {
    effect->setPosition(size / 2, size / 2);
    scene->addChild(effect);
    draw();
    return effect;
}

Effect3D* EffectTest::playInBackground(const std::string& path) {
    Effect3D* effect = Effect3D::create();
    effect->setAsyncCallback(true, nullptr);
    EXPECT_TRUE(effect->initWithFile(path, true, false));
    add(effect);
    for (int i = 0; i < 100 && effect->getResState() == 0; ++i) {
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        step();
    }
    return effect;
}

void EffectTest::step(int count) {
    for (int i = 0; i < count; ++i) {
        // A step is taken once its time has more than passed.
        director->getScheduler()->update(1.0001f / 60);
        draw();
    }
}

void EffectTest::draw() {
    director->getRenderer()->clear();
    scene->render(director->getRenderer());
}

uint32_t EffectTest::at(int x, int y) {
    uint8_t pixel[4];
    glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    return static_cast<uint32_t>(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
}

std::vector<int> EffectTest::litArea() {
    std::vector<uint32_t> pixels(size * size);
    glReadPixels(0, 0, size, size, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    int left = size, bottom = size, right = -1, top = -1;
    for (int i = 0; i < size * size; ++i) {
        if (!(pixels[i] & 0xFFFFFF)) continue;
        left = std::min(left, i % size), right = std::max(right, i % size);
        bottom = std::min(bottom, i / size), top = i / size;
    }
    return top < 0 ? std::vector<int>() : std::vector{left, bottom, right - left + 1, top - bottom + 1};
}

std::string EffectTest::logOf(const std::function<void()>& action) {
    testing::internal::CaptureStdout();
    action();
    return testing::internal::GetCapturedStdout();
}
