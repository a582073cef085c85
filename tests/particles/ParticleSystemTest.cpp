#include <gmock/gmock.h>
#include <zlib.h>

#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "base/base64.h"
#include "drawing/RenderTexture.h"
#include "drawing/ScissorNode.h"
#include "files/plist.h"
#include "particles/ParticleBatchNode.h"
#include "particles/ParticleSystemQuad.h"
#include "renderer/Renderer.h"
#include "renderer/image/Image.h"
#include "renderer/textures/TextureCache.h"
#include "scene/Director.h"
#include "sprites/SpriteFrame.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;
using testing::HasSubstr;

namespace {

class ParticleSystemTest : public GLTest {
protected:
    void SetUp() override {
        director->setWinSize({width, height});
        director->getRenderer()->initGLView();
        writeFile(tempFolder() + "red.png", Picture{1, 1, {0xFF0000}}.png());
    }
    void TearDown() override {
        director->reset();
        director->initValues();
    }

    /// The file of one white particle of 8 points that shows "red.png", unless the settings say otherwise.
    static std::string file(ValueMap settings = {}) {
        settings.insert({{"maxParticles", Value(1)},
                         {"duration", Value(-1)},
                         {"particleLifespan", Value(1e6)},
                         {"emissionRate", Value(1e6)},
                         {"startParticleSize", Value(8)},
                         {"finishParticleSize", Value(-1)},
                         {"blendFuncSource", Value(1)},
                         {"blendFuncDestination", Value(771)},
                         {"textureFileName", Value("red.png")}});
        for (const char* channel : {"Red", "Green", "Blue", "Alpha"}) {
            for (const std::string end : {"startColor", "finishColor"}) settings.emplace(end + channel, Value(1));
        }
        static int count = 0;
        const std::string path = tempFolder() + std::to_string(++count) + ".plist";
        writeFile(path, plistText(settings));
        return path;
    }
    static ParticleSystemQuad* running(const ValueMap& settings = {}) {
        ParticleSystemQuad* effect = ParticleSystemQuad::create(file(settings));
        effect->setPosition(8, 8);
        effect->update(1);
        return effect;
    }
    /// The colour at (8, 8) when the node is drawn on black.
    static uint32_t shown(Node& node) {
        RenderTexture* canvas = RenderTexture::create(16, 16, PixelFormat::RGBA8888, 0);
        canvas->beginWithClear(Color4F::BLACK, 1, 0);
        node.visit();
        canvas->end();
        canvas->render();
        const auto image = RefPtr<Image>::adopt(canvas->newImage(false));
        const unsigned char* rgb = image->getData() + (8 * 16 + 8) * 4;
        return rgb[0] * 0x10000u + rgb[1] * 0x100u + rgb[2];
    }
    static Texture2D* texture(const Picture& picture) {
        writeFile(tempFolder() + "other.png", picture.png());
        return TextureCache::getInstance()->addImage(tempFolder() + "other.png");
    }

    Director* director = Director::getInstance();
};

std::string embedded(const std::string& file) {
    std::vector<unsigned char> packed(file.size() + 100);
    uLongf size = packed.size();
    compress(packed.data(), &size, reinterpret_cast<const Bytef*>(file.data()), file.size());
    char* text = nullptr;
    base64Encode(packed.data(), static_cast<int64_t>(size), &text);
    const std::unique_ptr<char, void (*)(void*)> owner(text, std::free);
    return text;
}

}  // namespace

TEST_F(ParticleSystemTest, TakesItsEmbeddedPictureWhenTheFileIsMissing) {
    const Value blue(embedded(Picture{1, 1, {0x0000FF}}.png()));
    EXPECT_EQ(shown(*running({{"textureImageData", blue}})), 0xFF0000);
    ParticleSystemQuad* effect = running({{"textureImageData", blue}, {"textureFileName", Value("none.png")}});
    EXPECT_EQ(shown(*effect), 0x0000FF);
    EXPECT_EQ(effect->getTexture()->getTextureType(), Texture2D::TextureType::PARTICLE_SYSTEM);
}

TEST_F(ParticleSystemTest, SaysWhyItHasFailed) {
    const struct {
        ValueMap settings;
        bool useSpriteFrame, answer;
        const char* log;
    } cases[] = {
        {{{"emitterType", Value(2)}}, false, false, "can't be used"},
        {{{"textureFileName", Value("none.png")}}, false, false, "none.png system without a texture"},
        {{{"textureFileName", Value("")}}, false, false, "without a texture in dir:"},
        {{}, true, true, "red.png or :red.png not exist!"},
        {{{"textureImageData", Value("")}}, true, false, "textureData is empty!"},
        {{{"textureImageData", Value("AAAA")}}, true, false, "without textureImageData in dir:"},
    };
    for (const auto& item : cases) {
        ParticleSystemQuad* effect = ParticleSystemQuad::create();
        testing::internal::CaptureStdout();
        EXPECT_EQ(effect->initWithFile(file(item.settings), item.useSpriteFrame), item.answer) << item.log;
        EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr(item.log));
        EXPECT_EQ(effect->getResState(), 3) << item.log;
    }
}

TEST_F(ParticleSystemTest, FailsWithAPictureThatNeverComes) {
    ParticleSystemQuad* effect = running();
    const auto late = RefPtr<Texture2D>::adopt(new Texture2D);
    effect->setTexture(late);
    shown(*effect);
    EXPECT_EQ(effect->getResState(), 0);
    late->markFailed();
    shown(*effect);
    EXPECT_EQ(effect->getResState(), 3);
}

TEST_F(ParticleSystemTest, GoesOnWhenItsNextFileIsMissing) {
    ParticleSystemQuad* effect = running();
    EXPECT_FALSE(effect->initWithFile("none.plist"));
    EXPECT_EQ(shown(*effect), 0xFF0000);
}

TEST_F(ParticleSystemTest, ParticlesStayInSightWhenTheyBecomeAGroup) {
    ParticleSystemQuad* effect = running();
    effect->setPositionType(ParticleSystem::GROUPED);
    EXPECT_EQ(shown(*effect), 0xFF0000);
}

TEST_F(ParticleSystemTest, BlendingLooksTheSameWheneverItIsSet) {
    const auto red = [&](int destination, bool additive, bool early) {
        ParticleSystemQuad* effect =
            running({{"startColorAlpha", Value(0.5)}, {"blendFuncDestination", Value(destination)}});
        if (!early) shown(*effect);
        effect->setBlendAdditive(additive);
        return shown(*effect) >> 16;
    };
    ParticleSystemQuad::create(file())->getTexture()->setPremultipliedAlpha(true);
    for (const bool early : {true, false}) {
        EXPECT_NEAR(red(771, true, early), 63, 1) << early;
        EXPECT_NEAR(red(1, false, early), 127, 1) << early;
    }
}

TEST_F(ParticleSystemTest, PlaysTheCellsOfAFrameThatComesLateAndTurned) {
    ParticleSystemQuad* effect = running({{"textureUNum", Value(2)}, {"particleLifespan", Value(4)}});
    SpriteFrame* frame = SpriteFrame::createWithTexture(nullptr, {0, 0, 8, 4}, true, {}, {8, 4});
    effect->setDisplayFrame(frame);
    EXPECT_EQ(shown(*effect), 0);
    Picture sheet{4, 8, std::vector<uint32_t>(16, 0x00FF00)};
    sheet.pixels.resize(32, 0x0000FF);
    frame->setTexture(texture(sheet));
    EXPECT_EQ(shown(*effect), 0x00FF00);
    effect->update(2);
    EXPECT_EQ(shown(*effect), 0x0000FF);
}

TEST_F(ParticleSystemTest, APictureGivenDuringALoadIsCutAsTheFileSays) {
    ParticleSystemQuad* effect = ParticleSystemQuad::create();
    effect->setAsyncCallback(true, nullptr);
    effect->initWithFile(file({{"textureUNum", Value(2)}, {"particleLifespan", Value(4)}}));
    Picture halves{8, 1, std::vector<uint32_t>(4, 0x00FF00)};
    halves.pixels.resize(8, 0x0000FF);
    effect->setTexture(texture(halves));
    AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
    director->getScheduler()->performHandedOverFunctions();
    effect->setPosition(8, 8);
    effect->update(1);
    EXPECT_EQ(shown(*effect), 0x00FF00);
}

TEST_F(ParticleSystemTest, AClosedScissorHidesIt) {
    ScissorNode* scissor = ScissorNode::createWithSize({0, 0});
    scissor->addChild(running());
    EXPECT_EQ(shown(*scissor), 0);
    scissor->setContentSize({16, 16});
    EXPECT_EQ(shown(*scissor), 0xFF0000);
}

TEST_F(ParticleSystemTest, ItsMovementAndItsColoursCanBeChangedWhileItRuns) {
    ParticleSystemQuad* effect = running({{"startColorAlpha", Value(0.5)}, {"blendFuncDestination", Value(0)}});
    EXPECT_EQ(shown(*effect), 0xFF0000);
    effect->setOpacityModifyRGB(true);
    EXPECT_NEAR(shown(*effect) >> 16, 127, 1);
    effect->getMovement().gravity = {0, -20};
    effect->update(1);
    EXPECT_EQ(shown(*effect), 0);
}

TEST_F(ParticleSystemTest, SurvivesDamagedFiles) {
    const ValueMap keyFrame = {{"lifeTimeIndex", Value(0.5)}, {"size", Value(ValueMap{{"particleSize", Value(4)}})}};
    const std::string path = file({{"maxParticles", Value(20)},
                                   {"particleLifespan", Value(2)},
                                   {"textureUNum", Value(2)},
                                   {"startSynchronousColorsFlag", Value("{1,1,0}")},
                                   {"frames", Value(ValueMap{{"a", Value(keyFrame)}, {"b", Value(ValueMap{})}})},
                                   {"textureFileName", Value("")},
                                   {"textureImageData", Value(embedded(Picture{1, 1, {0x0000FF}}.png()))}});
    damage(readFile(path), [&](const std::string& bytes) {
        writeFile(path, bytes);
        TextureCache::getInstance()->removeAllTextures();  // Else the embedded picture is read only once.
        ParticleSystemQuad* effect = ParticleSystemQuad::create(path);
        if (!effect) return false;
        for (int step = 0; step < 3; ++step) effect->update(0.6f);
        shown(*effect);
        return true;
    });
}

TEST_F(ParticleSystemTest, ABatchLendsItsTextureAsLongAsItLives) {
    ParticleSystemQuad* effect = running({{"maxParticles", Value(20'000)}});
    {
        const AutoreleasePool pool;
        ParticleBatchNode* batch = ParticleBatchNode::create(texture({1, 1, {0x00FF00}}));
        batch->addChild(effect);
        batch->addChild(Node::create());
        EXPECT_EQ(batch->getChildrenCount(), 1);
        EXPECT_EQ(shown(*batch), 0x00FF00);
    }
    DeleteQueue::getInstance().flush();
    EXPECT_EQ(shown(*effect), 0xFF0000);
}

TEST_F(ParticleSystemTest, ABatchGivesItsOrderAndBlendsAsItsPictureNeeds) {
    Texture2D* straight = texture({1, 1, {0x00FF00}});
    straight->setPremultipliedAlpha(false);
    ParticleBatchNode* batch = ParticleBatchNode::create(straight);
    EXPECT_EQ(batch->getBlendFunc(), BlendFunc::ALPHA_NON_PREMULTIPLIED);
    batch->addChild(running());
    Node* both = Node::create();
    both->addChild(batch);
    both->addChild(running());
    EXPECT_EQ(shown(*both), 0xFF0000);
    batch->setGlobalZOrder(1);
    EXPECT_EQ(shown(*both), 0x00FF00);
}

TEST_F(ParticleSystemTest, TakesAnotherNumberOfParticles) {
    ParticleSystemQuad* effect = ParticleSystemQuad::create(file({{"particleLifespan", Value(10)}}));
    effect->setTotalParticles(50);
    effect->update(2.1f);
    EXPECT_EQ(effect->getParticleCount(), 10) << "five a second";
    EXPECT_FALSE(effect->isFull());
    EXPECT_TRUE(running()->isFull());
    EXPECT_EQ(ParticleSystemQuad::createWithTotalParticles(7)->getTotalParticles(), 7);
}

TEST_F(ParticleSystemTest, ABatchLoadsItsPicture) {
    EXPECT_EQ(ParticleBatchNode::create(tempFolder() + "red.png")->getTexture()->getPixelsWide(), 1);
    EXPECT_FALSE(ParticleBatchNode::create(tempFolder() + "missing.png"));
}
