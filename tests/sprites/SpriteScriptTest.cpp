#include "SpriteScriptTest.h"

#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "drawing/RenderTexture.h"
#include "files/FileUtils.h"
#include "renderer/Renderer.h"
#include "renderer/gl.h"
#include "renderer/image/Image.h"
#include "renderer/textures/imageLoading.h"
#include "scene/Director.h"
#include "script/PyWrapper.h"
#include "script/wrapRef.h"
#include "support/GLTest.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

struct Window : GLTest {
    using GLTest::height;
    using GLTest::SetUpTestSuite;
    using GLTest::TearDownTestSuite;
    using GLTest::width;
};

Director& director() {
    return *Director::getInstance();
}

Picture pictureOf(const unsigned char* rgba) {
    Picture picture{Window::width, Window::height, {}};
    for (int i = 0; i < picture.width * picture.height; ++i, rgba += 4) {
        picture.pixels.push_back(rgba[0] << 16 | rgba[1] << 8 | rgba[2]);
    }
    return picture;
}

/// A blend of two colours counts as the stronger one.
std::string runs(const Picture& picture, int x, int y, int stepX, int stepY) {
    std::string letters;
    for (; x < picture.width && y < picture.height; x += stepX, y += stepY) {
        const uint32_t colour = picture.at(x, y);
        letters += ".BGCRMYW"[(colour >> 21 & 4) | (colour >> 14 & 2) | (colour >> 7 & 1)];
    }
    letters.erase(letters.find_last_not_of('.') + 1);
    std::string text;
    for (size_t start = 0, end; start < letters.size(); start = end) {
        end = std::min(letters.find_first_not_of(letters[start], start), letters.size());
        text += (start > 0 ? " " : "") + (letters[start] + std::to_string(end - start));
    }
    return text;
}

}  // namespace

void SpriteScriptTest::SetUpTestSuite() {
    Window::SetUpTestSuite();
    ScriptTest::SetUpTestSuite();
}

void SpriteScriptTest::TearDownTestSuite() {
    Window::TearDownTestSuite();
}

void SpriteScriptTest::SetUp() {
    ScriptTest::SetUp();
    director().setWinSize({Window::width, Window::height});
    director().getRenderer()->initGLView();
    folder = tempFolder() + "sprites/" + testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
    FileUtils::getInstance()->addSearchPath(folder);
    scene = Scene::create();
    scene->onEnter();
    set("scene", wrapRef(scene.get()));
    run("from C_object import *\n"
        "import C_sys\n"
        "heard = []\n"
        "def show(node):\n"
        "    node.SetAnchorPoint(0, 0)\n"
        "    scene.AddChild(node)\n"
        "    return node\n");
}

void SpriteScriptTest::TearDown() {
    PyDict_Clear(names.get());
    ScriptTest::TearDown();
    scene->onExit();
    scene->cleanup();
    scene = nullptr;
    director().reset();
    director().initValues();
}

void SpriteScriptTest::write(const std::string& file, const std::string& content) {
    writeFile(folder + file, content);
}

void SpriteScriptTest::writeBlocks(const std::string& file, int blockWidth, int blockHeight, int columns,
                                   const std::vector<uint32_t>& colours) {
    Picture picture{blockWidth * columns, blockHeight * static_cast<int>(colours.size()) / columns, {}};
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            picture.pixels.push_back(colours[y / blockHeight * columns + x / blockWidth]);
        }
    }
    write(file, picture.png());
}

void SpriteScriptTest::writeSheet(const std::string& name, const std::vector<SheetFrame>& frames) {
    const auto text = [](const std::string& key, const std::string& value) {
        return "<key>" + key + "</key><string>" + value + "</string>";
    };
    std::string list = "<plist><dict><key>frames</key><dict>";
    for (const SheetFrame& frame : frames) {
        list += "<key>" + frame.name + "</key><dict>" + text("frame", frame.rect) + text("offset", frame.offset) +
                text("sourceSize", frame.sourceSize) + "<key>rotated</key>" + (frame.rotated ? "<true/>" : "<false/>") +
                "</dict>";
    }
    const Picture picture = Picture::readPng(folder + name + ".png");
    write(name + ".plist",
          list + "</dict><key>metadata</key><dict><key>format</key><integer>2</integer>" +
              text("size", "{" + std::to_string(picture.width) + "," + std::to_string(picture.height) + "}") +
              text("textureFileName", name + ".png") + "</dict></dict></plist>");
}

Picture SpriteScriptTest::screen() {
    Renderer* renderer = director().getRenderer();
    glViewport(0, 0, Window::width, Window::height);
    renderer->drawnBatches = 0;
    renderer->clear();
    scene->render(renderer);
    std::vector<unsigned char> pixels(Window::width * Window::height * 4);
    glReadPixels(0, 0, Window::width, Window::height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    PoolManager::getInstance()->getCurrentPool()->clear();
    DeleteQueue::getInstance().flush();
    return pictureOf(pixels.data());
}

Picture SpriteScriptTest::captured() {
    RenderTexture* target = RenderTexture::create(Window::width, Window::height, PixelFormat::RGBA8888, 0);
    target->beginWithClear(Color4F::BLACK, 1, 0);
    for (Node* node : scene->getChildren()) node->visit();
    target->end();
    target->render();
    return pictureOf(RefPtr<Image>::adopt(target->newImage(false))->getData());
}

std::string SpriteScriptTest::row(const Picture& picture, int y) {
    return runs(picture, 0, y, 1, 0);
}

std::string SpriteScriptTest::column(const Picture& picture, int x) {
    return runs(picture, x, 0, 0, 1);
}

int SpriteScriptTest::draws() {
    return static_cast<int>(director().getRenderer()->drawnBatches);
}

void SpriteScriptTest::passTime(float seconds) {
    director().getScheduler()->update(seconds);
}

/// An animation file takes three turns: for itself, its sheet's list and the picture. The fourth tells the scripts.
void SpriteScriptTest::finishLoading() {
    for (int turn = 0; turn < 4; ++turn) {
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        director().getScheduler()->performHandedOverFunctions();
        performAllWaitingWork();
    }
}

Ref* SpriteScriptTest::objectOf(const char* name) {
    return reinterpret_cast<PyWrapper*>(PyDict_GetItemString(names.get(), name))->object;
}
