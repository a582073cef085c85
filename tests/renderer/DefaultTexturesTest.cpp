#include "renderer/textures/defaultTextures.h"

#include "base/AsyncTaskPool.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/imageLoading.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

class DefaultTexturesTest : public GLTest {
protected:
    const std::string folder = tempFolder();

    void SetUp() override {
        // Their names tell where they were found. PNG files under other names are recognised by their content.
        write("both.pkm", 0x0000FF);
        write("both.png", 0xFF0000);
        write("only.png", 0xFF0000);
        write("other.jpg", 0x00FF00);
    }
    void TearDown() override {
        SetDefaultTextureExt("");
        TextureCache::destroyInstance();
    }
    void write(const std::string& name, uint32_t colour) { Picture{1, 1, {colour}}.writePng(folder + name); }

    static Color4B colourOf(Texture2D* texture) { return texture ? texture->getPixel(0, 0) : Color4B(); }
    Color4B load(const std::string& name) { return colourOf(LoadTextureWithDefaultExt(folder + name)); }
    Color4B loadAsync(const std::string& name) {
        const RefPtr<Texture2D> texture = LoadTextureWithDefaultExtAsync(folder + name, PixelFormat::RGBA8888);
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        performAllWaitingWork();
        return texture->getName() ? colourOf(texture) : Color4B();
    }
    /// The next load looks at the files again.
    void forget() { TextureCache::getInstance()->removeAllTextures(); }
};

}  // namespace

TEST_F(DefaultTexturesTest, ExtensionsAreReplacedInTheFilesNameOnly) {
    EXPECT_EQ(ReplaceFileExt("ui/a.png", "pkm"), "ui/a.pkm");
    EXPECT_EQ(ReplaceFileExt("ui/a.b.png", ".pkm"), "ui/a.b.pkm");
    EXPECT_EQ(ReplaceFileExt("ui.old/a", "pkm"), "ui.old/a.pkm");
    EXPECT_EQ(ReplaceFileExt("a", ""), "a.");
}

TEST_F(DefaultTexturesTest, TheNamedFileComesBeforeThePng) {
    EXPECT_EQ(load("both.pkm"), Color4B::BLUE);
    EXPECT_EQ(load("both.png"), Color4B::RED);
    EXPECT_EQ(load("only.pkm"), Color4B::RED);
    EXPECT_EQ(TextureCache::getInstance()->getTextureForKey(folder + "only.pkm"),
              LoadTextureWithDefaultExt(folder + "only.pkm"));
    EXPECT_EQ(load("none.pkm"), Color4B());
    EXPECT_FALSE(TextureCache::getInstance()->getTextureForKey(folder + "none.pkm"));
}

TEST_F(DefaultTexturesTest, InTheBackgroundTheGamesOwnFormatComesFirst) {
    EXPECT_EQ(loadAsync("both.png"), Color4B::RED);
    forget();
    SetDefaultTextureExt("pkm");
    EXPECT_EQ(GetDefaultTextureExt(), ".pkm");
    EXPECT_EQ(loadAsync("both.png"), Color4B::BLUE);
    EXPECT_EQ(loadAsync("only.pkm"), Color4B::RED);
    EXPECT_EQ(loadAsync("other.jpg"), Color4B::GREEN);
    EXPECT_EQ(loadAsync("none.png"), Color4B());
    EXPECT_FALSE(TextureCache::getInstance()->getTextureForKey(folder + "none.png"));
}
