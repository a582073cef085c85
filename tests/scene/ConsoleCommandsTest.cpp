#include "app/Console.h"
#include "files/FileUtils.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "support/GLTest.h"
#include "support/PlainView.h"
#include "support/damage.h"
#include "support/tempFolder.h"

using namespace engine;

using ConsoleCommandsTest = GLTest;

TEST_F(ConsoleCommandsTest, AnyBytes) {
    Director* director = Director::getInstance();
    director->setOpenGLView(PlainView::ofSize(width, height));
    director->runWithScene(Scene::create());
    director->updateWithoutDrawing();
    FileUtils::getInstance()->setWritablePath(tempFolder());
    Console console;
    for (const char* line : {"resolution 480 320 2", "touch swipe 1 2.5 30 40", "upload a.txt QUJD", "projection 2d"}) {
        damage(line, [&](const std::string& bytes) {
            const bool isDone = console.run(bytes).empty();
            return !console.run("resolution").empty() && isDone;
        });
    }
    FileUtils::getInstance()->setWritablePath("");
    director->reset();
    director->initValues();
}
