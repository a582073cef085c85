#include <gtest/gtest.h>

#include <numeric>

#include "renderer/gl.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "support/GLTest.h"
#include "support/PlainView.h"
#include "text/Label.h"
#include "text/LabelBatchNode.h"

using namespace engine;

namespace {

/// A black scene.
class LabelDrawingTest : public GLTest {
protected:
    void SetUp() override {
        director->setOpenGLView(PlainView::ofSize(width, height));
        director->setProjection(Director::PROJECTION_2D);
        Camera::setDefaultViewport({0, 0, width, height});
        scene = Scene::create();
        director->runWithScene(scene);
        director->updateWithoutDrawing();
    }
    void TearDown() override {
        director->reset();
        director->initValues();
    }

    /// The red of all pixels of the next frame, added up.
    int light() {
        director->drawScene();
        std::vector<uint8_t> pixels(width * height);
        glReadPixels(0, 0, width, height, GL_RED, GL_UNSIGNED_BYTE, pixels.data());
        return std::accumulate(pixels.begin(), pixels.end(), 0);
    }

    Director* director = Director::getInstance();
    Scene* scene = nullptr;
};

}  // namespace

TEST_F(LabelDrawingTest, EveryKindOfFontGetsBoldAndStruckThrough) {
    for (const char* font : {"DejaVu Sans", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"}) {
        SCOPED_TRACE(font);
        Label* label = Label::create("hello", font, 30);
        scene->addChild(label);
        const int plain = light();
        for (const auto enable : {&Label::enableBold, &Label::enableStrikethrough}) {
            (label->*enable)(true);
            EXPECT_GT(light(), plain * 1.2);
            (label->*enable)(false);
            EXPECT_EQ(light(), plain);
        }
        scene->removeChild(label);
    }
}

TEST_F(LabelDrawingTest, ABatchNodeGivesItsLabelsItsBlending) {
    LabelBatchNode* batch = LabelBatchNode::create(Label::create("hello", "DejaVu Sans", 30));
    scene->addChild(batch);
    EXPECT_GT(light(), 0);
    batch->setBlendFunc({GL_ZERO, GL_ONE});
    EXPECT_EQ(light(), 0);
}
