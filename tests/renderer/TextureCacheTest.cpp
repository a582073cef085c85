#include "renderer/textures/TextureCache.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <fstream>
#include <thread>

#include "DrawTest.h"
#include "base/AsyncTaskPool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "files/FileUtils.h"
#include "renderer/image/Image.h"
#include "renderer/textures/imageLoading.h"
#include "support/Picture.h"
#include "support/tempFolder.h"

using namespace engine;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

class TextureCacheTest : public DrawTest {
protected:
    void TearDown() override {
        TextureCache::destroyInstance();
        Texture2D::setDefaultAlphaPixelFormat(PixelFormat::AUTO);
        DrawTest::TearDown();
    }

    /// A picture of one colour, 0xRRGGBB.
    static std::string writePicture(const std::string& name, uint32_t colour, int side = 4) {
        Picture{side, side, std::vector<uint32_t>(side * side, colour)}.writePng(tempFolder() + name);
        return tempFolder() + name;
    }

    static void waitForPool() {
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        performAllWaitingWork();
    }

    /// Frames pass until the condition holds.
    template <typename Condition>
    static void passFramesUntil(Condition condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!condition() && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Scheduler::getMain()->update(0);
        }
        ASSERT_TRUE(condition());
    }

    TextureCache& cache() { return *TextureCache::getInstance(); }
    const std::string missing = tempFolder() + "missing.png";
};

}  // namespace

TEST_F(TextureCacheTest, AFileBecomesOneTexture) {
    FileUtils::getInstance()->addSearchPath(tempFolder());
    const std::string file = writePicture("red.png", 0xFF0000);
    Texture2D* texture = cache().addImage("red.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getPixel(1, 1), Color4B::RED);
    EXPECT_EQ(cache().addImage(file), texture);
    EXPECT_EQ(cache().getTextureForKey("red.png"), texture);
    EXPECT_EQ(cache().getTextureFilePath(texture), file);

    // Who needs a padded one gets another.
    const RefPtr<Texture2D> plain = texture;
    Texture2D* padded = cache().addImageEX("red.png", PixelFormat::AUTO, true, false, false);
    EXPECT_NE(padded, plain);
    EXPECT_EQ(cache().addImage("red.png"), padded);

    EXPECT_EQ(cache().addImage(missing), nullptr);
    EXPECT_EQ(cache().addImage(""), nullptr);
    cache().removeTextureForKey("red.png");
    EXPECT_EQ(cache().getTextureForKey(file), nullptr);
    FileUtils::getInstance()->removeSearchPath(tempFolder());
}

TEST_F(TextureCacheTest, OnlyWhatNobodyHoldsIsUnused) {
    const RefPtr<Texture2D> held = cache().addImage(writePicture("held.png", 0xFF0000));
    const std::string unused = writePicture("unused.png", 0x00FF00);
    cache().addImage(unused);
    cache().removeUnusedTextures();
    EXPECT_EQ(cache().getTextureForKey(held->getFilePath()), held);
    EXPECT_EQ(cache().getTextureForKey(unused), nullptr);
}

TEST_F(TextureCacheTest, TexturesOfOtherOriginKeepTheirKey) {
    Image image;
    EXPECT_EQ(cache().addImage(&image, "empty"), nullptr);
    EXPECT_EQ(cache().getTextureForKey("empty"), nullptr);
    const uint8_t pixel[4] = {255, 0, 0, 255};
    ASSERT_TRUE(image.initWithRawData(pixel, 4, 1, 1, 8, true));
    Texture2D* texture = cache().addImage(&image, "mine");
    ASSERT_TRUE(texture);
    EXPECT_EQ(cache().getTextureForKey("mine"), texture);
    const auto other = RefPtr<Texture2D>::adopt(new Texture2D);
    EXPECT_EQ(cache().addUserTexture(other, "mine"), texture);
    EXPECT_EQ(cache().addUserTexture(other, "other"), other);
}

TEST_F(TextureCacheTest, ATextureFromTheTaskPoolIsFilledLater) {
    const std::string file = writePicture("late.png", 0x0000FF);
    Texture2D* texture = cache().addImage(file, true);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getName(), 0u);
    EXPECT_EQ(cache().addImage(file, true), texture);
    waitForPool();
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::BLUE);

    const RefPtr<Texture2D> never = cache().addImage(missing, true);
    waitForPool();
    EXPECT_EQ(never->getName(), 0u);
    EXPECT_EQ(cache().getTextureForKey(missing), nullptr);
}

TEST_F(TextureCacheTest, AFailedLoadLeavesTheTextureThatCameAfterIt) {
    const RefPtr<Texture2D> placeholder = cache().addImage(missing, true);
    AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
    writePicture("missing.png", 0xFF0000);
    Texture2D* texture = cache().addImage(missing);
    ASSERT_TRUE(texture);
    waitForPool();
    EXPECT_EQ(cache().getTextureForKey(missing), texture);
    std::remove(missing.c_str());
}

TEST_F(TextureCacheTest, ReloadingKeepsTheTextureObject) {
    const std::string file = writePicture("changing.png", 0xFF0000);
    Texture2D* texture = cache().addImage(file);
    writePicture("changing.png", 0x00FF00, 8);
    EXPECT_TRUE(cache().reloadTexture(file));
    EXPECT_EQ(texture->getPixel(7, 7), Color4B::GREEN);
    writePicture("changing.png", 0x0000FF);
    cache().reloadTextureForKeyAsync(file);
    waitForPool();
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::BLUE);

    std::ofstream(file) << "no picture";
    EXPECT_FALSE(cache().reloadTexture(file));
    cache().reloadTextureForKey(file);
    cache().rekeyTexture(file, file);
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::BLUE);

    const std::string successor = writePicture("successor.png", 0xFFFFFF);
    cache().rekeyTexture(file, successor);
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::WHITE);
    EXPECT_EQ(cache().getTextureForKey(successor), texture);
    EXPECT_EQ(cache().getTextureForKey(file), nullptr);
}

TEST_F(TextureCacheTest, ReportsSumUpTheMemoryOfEachOwner) {
    EXPECT_EQ(cache().getCachedTextureInfo(), "TextureCache dumpDebugInfo: 0 textures, for 0 KB (0.00 MB)\n");
    Texture2D* texture = cache().addImage(writePicture("large.png", 0xFF0000, 256));
    texture->setTextureType(Texture2D::TextureType::SPRITE);
    EXPECT_THAT(cache().getCachedTextureInfo(), HasSubstr(" 256 x 256 @ 32 bpp => 256 KB\n"));
    testing::internal::CaptureStdout();
    cache().dumpMemInfo();
    const std::string report = testing::internal::GetCapturedStdout();
    EXPECT_THAT(report, HasSubstr("dumpMemInfo:TextureType:CSprite used:256 KB (0.25 MB)"));
    EXPECT_THAT(report, HasSubstr("dumpMemInfo:total Texture Memory:256 KB (0.25 MB)"));
}

// --- The loader thread ---

TEST_F(TextureCacheTest, TheLoaderAnswersEveryRequest) {
    const std::string file = writePicture("wanted.png", 0xFF0000);
    std::vector<Texture2D*> answers;
    const auto note = [&answers](Texture2D* texture) { answers.push_back(texture); };
    cache().addImageAsync(file, note);
    cache().addImageAsync(file, note);
    cache().addImageAsync(missing, note);
    EXPECT_TRUE(answers.empty());
    passFramesUntil([&] { return answers.size() == 3; });
    Texture2D* texture = cache().getTextureForKey(file);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getPixel(0, 0), Color4B::RED);
    EXPECT_THAT(answers, ElementsAre(texture, texture, nullptr));

    cache().addImageAsync(file, note);
    EXPECT_EQ(answers.back(), texture) << "at once, when the texture is there";
}

TEST_F(TextureCacheTest, APlaceholderIsFilledOrLeavesTheCache) {
    const std::string file = writePicture("soon.png", 0xFF0000);
    Texture2D::setDefaultAlphaPixelFormat(PixelFormat::RGB565);
    const RefPtr<Texture2D> texture = cache().addImageAsyncWithFormat(file, true, {});
    Texture2D::setDefaultAlphaPixelFormat(PixelFormat::AUTO);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getName(), 0u);
    EXPECT_EQ(cache().addImageAsyncWithFormat(file, true, {}), texture);

    bool answered = false;
    const RefPtr<Texture2D> never =
        cache().addImageAsyncWithFormat(missing, false, [&](Texture2D* result) { answered = !result; });
    passFramesUntil([&] { return answered; });
    EXPECT_EQ(texture->getPixelsWide(), 2) << "half the size";
    EXPECT_EQ(texture->getPixelFormat(), PixelFormat::RGB565) << "the default when it was asked for";
    EXPECT_EQ(cache().getTextureForKey(missing), nullptr);
}

TEST_F(TextureCacheTest, UrgentFilesAreLoadedFirst) {
    // The loader waits at the pipe until somebody opens its other end.
    const std::string pipe = tempFolder() + "pipe.png";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    cache().addImageAsync(pipe, {});
    std::string order;
    const std::pair<const char*, int> requests[] = {{"a", -1}, {"b", 0}, {"c", 5}, {"d", 0}, {"e", 3}, {"f", 5}};
    for (const auto& [name, priority] : requests) {
        cache().setAsyncPriority(priority);
        cache().addImageAsync(tempFolder() + name, [&order, name](Texture2D*) { order += name; });
    }
    std::ofstream otherEnd(pipe);
    passFramesUntil([&] { return order.size() == 6; });
    EXPECT_EQ(order, "cfeabd");
}

TEST_F(TextureCacheTest, AFrameDoesOnlyWhatItHasTimeFor) {
    int done = 0;
    for (int i = 0; i < 3; ++i) {
        performInSpareTime([&done] {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            ++done;
        });
    }
    Scheduler::getMain()->update(0);
    EXPECT_EQ(done, 1);
    Scheduler::getMain()->update(0);
    EXPECT_EQ(done, 2);
    performAllWaitingWork();
    EXPECT_EQ(done, 3);
}

TEST_F(TextureCacheTest, ClosingDropsWhatIsStillToCome) {
    const std::string file = writePicture("dropped.png", 0xFF0000);
    const auto called = std::make_shared<int>(0);
    for (int i = 0; i < 20; ++i) cache().addImageAsync(file, [called](Texture2D*) { ++*called; });
    TextureCache::destroyInstance();
    Scheduler::getMain()->update(0);
    EXPECT_EQ(*called, 0);
    EXPECT_EQ(called.use_count(), 1) << "nothing is kept";
}
