#include <gtest/gtest.h>

#include <functional>
#include <numeric>
#include <tuple>

#include "renderer/gl.h"
#include "renderer/textures/Texture2D.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/Scene.h"
#include "support/GLTest.h"
#include "support/PlainView.h"
#include "text/FontAtlas.h"
#include "text/FontAtlasCache.h"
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

    static constexpr char latinFile[] = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
    static constexpr char chineseFile[] = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
    Director* director = Director::getInstance();
    Scene* scene = nullptr;
};

}  // namespace

TEST_F(LabelDrawingTest, EveryKindOfFontGetsBoldAndStruckThrough) {
    for (const char* name : {"DejaVu Sans", latinFile}) {
        SCOPED_TRACE(name);
        Label* label = Label::create("hello", name, 30);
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

TEST_F(LabelDrawingTest, EveryKindOfFontFollowsTheContentScaleFactor) {
    const auto square = RefPtr<Texture2D>::adopt(new Texture2D);
    const std::vector<uint32_t> pixels(20 * 20, 0xFFFFFFFF);
    ASSERT_TRUE(square->initWithData(pixels.data(), 20 * 20 * 4, PixelFormat::RGBA8888, 20, 20, {20, 20}));
    const std::tuple<const char*, std::function<Label*()>, float> fonts[] = {
        {"a file", [] { return Label::createWithTTF("", latinFile, 30); }, 1},
        {"the machine's", [] { return Label::createWithSystemFont("", "DejaVu Sans", 30); }, 1},
        // Its pixels are half as large then.
        {"a picture", [&] { return Label::createWithCharMap(square.get(), 20, 20, 'h'); }, 0.25f},
    };
    for (const auto& [what, make, change] : fonts) {
        const auto lightOf = [&](Label* label) {
            label->setString("hh");
            if (!label->getParent()) scene->addChild(label);
            return static_cast<float>(light());
        };
        Label* first = make();
        const float before = lightOf(first);
        ASSERT_GT(before, 0) << what;
        director->setContentScaleFactor(2);
        EXPECT_NEAR(lightOf(first), before * change, before * 0.1) << what;
        scene->removeChild(first);
        Label* second = make();
        EXPECT_NEAR(lightOf(second), before * change, before * 0.1) << what << ", made afterwards";
        scene->removeChild(second);
        director->setContentScaleFactor(1);
    }
}

TEST_F(LabelDrawingTest, ALabelOutlastsThePagesOfItsFont) {
    scene->addChild(Label::createWithTTF("hello", chineseFile, 30));
    const int before = light();
    TrueTypeConfig config;
    config.fontFilePath = chineseFile;
    FontAtlas* atlas = FontAtlasCache::getFontAtlasTTF(config);
    const int generation = atlas->getGeneration();
    for (char16_t letter = u'一'; atlas->getGeneration() == generation; ++letter) {
        ASSERT_LT(letter, u'一' + 300);
        int8_t page = -1;
        ASSERT_TRUE(atlas->prepareLetterDefinitions({&letter, 1}, page, 700, 0));
        ASSERT_TRUE(atlas->getLetterDefinition(letter, page, 700, 0));
    }
    EXPECT_EQ(light(), before);
    FontAtlasCache::releaseFontAtlas(atlas);
}

TEST_F(LabelDrawingTest, ABatchNodeGivesItsLabelsItsBlending) {
    LabelBatchNode* batch = LabelBatchNode::create(Label::create("hello", "DejaVu Sans", 30));
    scene->addChild(batch);
    EXPECT_GT(light(), 0);
    batch->setBlendFunc({GL_ZERO, GL_ONE});
    EXPECT_EQ(light(), 0);
}
