#include "sprites/Sprite.h"

#include <plist/plist.h>

#include <array>
#include <cstdlib>
#include <map>

#include "base/AsyncTaskPool.h"
#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "drawing/RenderTexture.h"
#include "files/FileUtils.h"
#include "renderer/Renderer.h"
#include "renderer/image/Image.h"
#include "renderer/programs/GLProgramState.h"
#include "renderer/textures/TextureCache.h"
#include "renderer/textures/imageLoading.h"
#include "scene/Director.h"
#include "sprites/AnimationCache.h"
#include "sprites/AtlasNode.h"
#include "sprites/GifFrameArray.h"
#include "sprites/SpriteBatchNode.h"
#include "sprites/SpriteFrameCache.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

const std::map<uint32_t, char> letters = {
    {0xFF0000, 'R'}, {0x00FF00, 'G'}, {0x0000FF, 'B'}, {0xFFFFFF, 'W'}, {0x000000, '.'}};
constexpr const char* nothing = ".... .... .... ....";
constexpr const char* wholePicture = ".... .RG. .BW. ....";

std::string text(const std::string& key, const std::string& value) {
    return "<key>" + key + "</key><string>" + value + "</string>";
}
std::string dict(const std::string& key, const std::string& content) {
    return "<key>" + key + "</key><dict>" + content + "</dict>";
}
std::string plist(const std::string& content) {
    return "<plist><dict>" + content + "</dict></plist>";
}
std::string metadata(int format) {
    return dict("metadata",
                text("format", std::to_string(format)) + text("size", "{16,16}") + text("textureFileName", "a.png"));
}
/// Of the one frame "f".
std::string sheet(int format, const std::string& frame) {
    return plist(dict("frames", dict("f", frame)) + metadata(format));
}
std::string binary(const std::string& xml) {
    plist_t list = nullptr;
    plist_from_xml(xml.data(), static_cast<uint32_t>(xml.size()), &list);
    char* bytes = nullptr;
    uint32_t size = 0;
    plist_to_bin(list, &bytes, &size);
    std::string text(bytes, size);
    std::free(bytes);
    plist_free(list);
    return text;
}
const std::string topRow0 = text("width", "16") + text("height", "8") + text("offsetY", "-4") +
                            text("originalWidth", "-16") + text("originalHeight", "16");
const std::string topRow = text("frame", "{{0,0},{16,8}}") + text("offset", "{0,4}") + text("sourceSize", "{16,16}");
const std::string whole3 = text("textureRect", "{{0,0},{16,16}}") + text("spriteSourceSize", "{16,16}");
/// Covers the red square alone.
std::string mesh(const std::string& triangles) {
    return whole3 + text("vertices", "0 0 8 0 8 8 0 8") + text("verticesUV", "0 0 8 0 8 8 0 8") +
           text("triangles", triangles);
}

/// "a.png" has four squares of 8 pixels, red and green above blue and white.
class SpriteTest : public GLTest {
protected:
    void SetUp() override {
        director->setWinSize({width, height});
        director->getRenderer()->initGLView();
        FileUtils::getInstance()->addSearchPath(folder);
        writeFile(folder + "a.png", squares(16, {0xFF0000, 0x00FF00, 0x0000FF, 0xFFFFFF}));
    }
    void TearDown() override {
        director->reset();
        director->initValues();
    }

    static std::string squares(int side, const std::array<uint32_t, 4>& colours) {
        Picture picture{side, side, {}};
        for (int i = 0; i < side * side; ++i) {
            picture.pixels.push_back(colours[i / side * 2 / side * 2 + i % side * 2 / side]);
        }
        return picture.png();
    }
    /// What is seen around the node's position: 4 rows of 4 squares of 8 pixels, from the top.
    static std::string look(Node* node) {
        node->setPosition(16, 16);
        RenderTexture* target = RenderTexture::create(32, 32, PixelFormat::RGBA8888, 0);
        target->beginWithClear(Color4F::BLACK, 1, 0);
        node->visit();
        target->end();
        target->render();
        const auto image = RefPtr<Image>::adopt(target->newImage(true));
        std::string seen;
        for (int i = 0; i < 16; ++i) {
            const unsigned char* pixel = image->getData() + ((i / 4 * 8 + 4) * 32 + i % 4 * 8 + 4) * 4;
            const auto letter = letters.find(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
            if (i > 0 && i % 4 == 0) seen += ' ';
            seen += letter == letters.end() ? '?' : letter->second;
        }
        return seen;
    }
    /// A sheet takes two turns, for its list and for its picture.
    void finishLoading() {
        for (int turn = 0; turn < 2; ++turn) {
            AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
            director->getScheduler()->performHandedOverFunctions();
            performAllWaitingWork();
        }
    }
    static Texture2D* picture(const char* file = "a.png", bool async = false) {
        return TextureCache::getInstance()->addImage(file, async);
    }
    /// In place of the sheet before it.
    Sprite* spriteOfSheet(const std::string& content, bool async = false) {
        cache()->clearAll();
        writeFile(folder + "a.plist", content);
        async ? cache()->addSpriteFramesWithFileAsync("a.plist", {}) : cache()->addSpriteFramesWithFile("a.plist");
        finishLoading();
        return Sprite::createWithSpriteFrameName("f");
    }
    static SpriteFrameCache* cache() { return SpriteFrameCache::getInstance(); }

    Director* director = Director::getInstance();
    const std::string folder =
        tempFolder() + "sprites/" + testing::UnitTest::GetInstance()->current_test_info()->name() + "/";
};

}  // namespace

TEST_F(SpriteTest, FramesStandWhereTheyBelongAlsoWhenFlipped) {
    const struct {
        std::string sheet, plain, flippedX, flippedBoth;
    } cases[] = {
        {sheet(0, topRow0), ".... .... .RG. ....", ".... .... .GR. ....", ".... .GR. .... ...."},
        // As the oldest tools write it.
        {plist(dict("texture", "") + dict("frames", dict("f", topRow0))), ".... .... .RG. ....", ".... .... .GR. ....",
         ".... .GR. .... ...."},
        {plist(metadata(1) + dict("frames", dict("f", topRow + "<key>rotated</key><true/>"))), ".... .RG. .... ....",
         ".... .GR. .... ....", ".... .... .GR. ...."},
        {sheet(2, topRow + "<key>rotated</key><true/>"), ".... .RB. .... ....", ".... .BR. .... ....",
         ".... .... .BR. ...."},
        {binary(sheet(2, topRow + "<key>rotated</key><true/>")), ".... .RB. .... ....", ".... .BR. .... ....",
         ".... .... .BR. ...."},
        {sheet(3, whole3 + "<key>textureRotated</key><true/>" + text("anchor", "{0,0}")), "..GW ..RB .... ....",
         "..WG ..BR .... ....", "..BR ..WG .... ...."},
        {sheet(3, mesh("0 1 2 0 2 3")), ".... .R.. .... ....", ".... ..R. .... ....", ".... .... ..R. ...."},
        {sheet(3, mesh("0 1 4")), wholePicture, ".... .GR. .WB. ....", ".... .WB. .GR. ...."},
    };
    for (const auto& item : cases) {
        for (const bool async : {false, true}) {
            SCOPED_TRACE(item.sheet + (async ? " in the background" : ""));
            Sprite* sprite = spriteOfSheet(item.sheet, async);
            ASSERT_NE(sprite, nullptr);
            EXPECT_EQ(look(sprite), item.plain);
            sprite->setFlippedX(true);
            EXPECT_EQ(look(sprite), item.flippedX);
            EXPECT_GT(sprite->getPolygonInfo().getArea(), 0);
            sprite->setFlippedY(true);
            EXPECT_EQ(look(sprite), item.flippedBoth);
            sprite->setSpriteFrame("f");
            EXPECT_EQ(look(sprite), item.flippedBoth);
        }
    }
}

TEST_F(SpriteTest, AFlipOnlyMirrorsWhatWasShown) {
    writeFile(folder + "large.png", squares(64, {0xFF0000, 0x00FF00, 0x0000FF, 0xFFFFFF}));
    Sprite* sprite = Sprite::create("a.png");
    sprite->setTexture(picture("large.png"));
    sprite->setContentSize({32, 32});
    EXPECT_EQ(look(sprite), ".... .... RG.. BW..");
    sprite->setFlippedX(true);
    EXPECT_EQ(look(sprite), ".... .... ..GR ..WB");
}

TEST_F(SpriteTest, ANewPictureOwesNothingToTheFrameBefore) {
    writeFile(folder + "b.png", readFile(folder + "a.png"));
    Sprite* sprite = spriteOfSheet(sheet(2, topRow));
    ASSERT_TRUE(sprite->initWithTexture(picture("b.png", true)));
    finishLoading();
    EXPECT_EQ(look(sprite), wholePicture);
    EXPECT_EQ(sprite->getTexture(), picture("b.png"));
}

TEST_F(SpriteTest, WhatIsSetWhileThePictureLoadsStays) {
    Sprite* waiting = Sprite::createWithTexture(picture("a.png", true), true);
    waiting->setTextureRect({8, 0, 8, 16});
    waiting->setBlendFunc(BlendFunc::ADDITIVE);
    GLProgramState* own = GLProgramState::create(waiting->getGLProgram());
    waiting->setGLProgramState(own);
    Sprite* part = Sprite::createWithTexture(waiting->getTexture(), {0, 8, 16, 8});
    for (Sprite* sprite : {waiting, part}) sprite->setAnchorPoint({0, 0});
    EXPECT_EQ(look(waiting), nothing);
    EXPECT_EQ(waiting->getResState(), 0);

    finishLoading();
    EXPECT_EQ(look(waiting), "..G. ..W. .... ....");
    EXPECT_EQ(look(part), ".... ..BW .... ....");
    EXPECT_EQ(waiting->getResState(), 2);
    EXPECT_EQ(waiting->getBlendFunc(), BlendFunc::ADDITIVE);
    EXPECT_EQ(waiting->getGLProgramState(), own);
}

TEST_F(SpriteTest, WhatIsSetBeforeTheSheetIsThereStays) {
    cache()->addEmptyFrameIfNotExist("f", {16, 16});
    Sprite* early = Sprite::createWithSpriteFrameName("f");
    early->setBlendFunc(BlendFunc::ADDITIVE);
    EXPECT_EQ(look(early), nothing);
    writeFile(folder + "a.plist", sheet(3, whole3));
    cache()->addSpriteFramesWithFile("a.plist");
    EXPECT_EQ(look(early), wholePicture);
    EXPECT_EQ(early->getBlendFunc(), BlendFunc::ADDITIVE);
}

TEST_F(SpriteTest, LowResolutionFramesFollowTheTextureThatTheyGet) {
    cache()->enableUsingLowRes(true);
    for (const int side : {8, 16}) {
        Sprite* sprite = spriteOfSheet(sheet(3, whole3));
        EXPECT_EQ(sprite->getTexture()->getPixelsWide(), side);
        EXPECT_EQ(look(sprite), wholePicture);
        TextureCache::getInstance()->removeAllTextures();
        picture();  // Whole, before the sheet asks for it.
    }
}

TEST_F(SpriteTest, ASheetsPictureIsLookedForInAllSearchPaths) {
    writeFile(folder + "patch/a.png", squares(16, {0xFFFFFF, 0xFFFFFF, 0, 0}));
    FileUtils::getInstance()->addSearchPath(folder + "patch/", true);
    for (const bool async : {false, true}) {
        EXPECT_EQ(look(spriteOfSheet(sheet(3, whole3), async)), ".... .WW. .... ....");
    }
}

TEST_F(SpriteTest, ADamagedSheetCanBeLoadedOnceItIsWhole) {
    const std::string good = sheet(2, topRow);
    for (const bool async : {false, true}) {
        EXPECT_EQ(spriteOfSheet(good.substr(0, 60), async), nullptr);
        writeFile(folder + "a.plist", good);
        cache()->addSpriteFramesWithFile("a.plist");
        EXPECT_NE(cache()->getSpriteFrameByName("f"), nullptr);
    }
}

TEST_F(SpriteTest, TheCacheKnowsAliasesAndForgetsWhatItIsTold) {
    const Sprite* sprite =
        spriteOfSheet(sheet(3, whole3 + "<key>aliases</key><array><string>twin</string></array>"), true);
    EXPECT_EQ(cache()->getSpriteFrameByName("twin"), sprite->getSpriteFrame());
    cache()->addSpriteFrame(new SpriteFrame, "unused");
    cache()->getSpriteFrameByName("unused")->release();
    cache()->removeUnusedSpriteFrames();
    EXPECT_EQ(cache()->getSpriteFrameByName("unused"), nullptr);
    EXPECT_NE(cache()->getSpriteFrameByName("f"), nullptr);

    cache()->removeSpriteFramesFromFile("a.plist");
    EXPECT_EQ(cache()->getSpriteFrameByName("twin"), nullptr);
    for (int again = 0; again < 2; ++again) {
        cache()->addSpriteFramesWithFile("a.plist");
        EXPECT_NE(cache()->getSpriteFrameByName("f"), nullptr);
        cache()->removeSpriteFrameByName("f");
        EXPECT_EQ(cache()->getSpriteFrameByName("f"), nullptr);
    }
}

TEST_F(SpriteTest, ABatchLendsItsPictureAndItsCameras) {
    Sprite *parent = Sprite::create(), *child = Sprite::create();
    parent->setTextureRect({0, 0, 16, 16});
    child->setTextureRect({0, 8, 16, 8});
    child->setPosition(8, 20);
    parent->addChild(child);
    auto* batch = SpriteBatchNode::createWithTexture(picture("a.png", true), INT32_MAX);
    batch->setCameraMask(2, false);
    batch->addChild(parent);
    batch->addChild(Node::create());
    EXPECT_EQ(batch->getChildrenCount(), 1);
    EXPECT_EQ(child->getCameraMask(), 2);
    finishLoading();
    EXPECT_EQ(look(batch), ".BW. .RG. .BW. ....");
    parent->removeFromParent();
    EXPECT_EQ(look(parent), ".WW. .WW. .WW. ....");
}

TEST_F(SpriteTest, ABatchThatEndsLetsGoOfItsOwnSpritesOnly) {
    Sprite *left = Sprite::create(), *moved = Sprite::create();
    SpriteBatchNode *ending = SpriteBatchNode::create("a.png"), *next = SpriteBatchNode::create("a.png");
    const RefPtr<Node> kept[] = {left, moved, next};
    ending->addChild(left);
    ending->addChild(moved);
    PoolManager::getInstance()->getCurrentPool()->clear();
    next->addChild(moved);
    DeleteQueue::getInstance().flush();
    EXPECT_EQ(left->getBatchNode(), nullptr);
    EXPECT_EQ(moved->getBatchNode(), next);
}

TEST_F(SpriteTest, ASkinFollowsItsBone) {
    Mat4 bone;
    bone.m[12] = 100;
    for (const std::string& frame : {whole3, mesh("0 1 2")}) {
        Sprite* skin = spriteOfSheet(sheet(3, frame));
        skin->setScale(2);
        skin->updateArmatureTransform(bone);
        for (int draw = 0; draw < 2; ++draw) skin->updateSkinTransform();
        EXPECT_EQ(skin->getPolygonInfo().triangles.verts[0].position, Vec3(84, 16, 0));
        skin->setVisible(false);
        skin->updateSkinTransform();
        EXPECT_EQ(skin->getPolygonInfo().getArea(), 0);
    }
}

TEST_F(SpriteTest, AnimationsAreReadInBothFormats) {
    const auto array = [](const std::string& key, const std::string& items) {
        return "<key>" + key + "</key><array>" + items + "</array>";
    };
    const auto step = [](const std::string& frame, const std::string& units) {
        return "<dict>" + text("spriteframe", frame) + text("delayUnits", units) + "</dict>";
    };
    writeFile(folder + "a.plist", sheet(2, topRow));
    writeFile(
        folder + "new.plist",
        plist(dict("properties", text("format", "2") + array("spritesheets", "<string>a.plist</string>")) +
              dict("animations", dict("new", text("delayPerUnit", "0.5") +
                                                 array("frames", step("f", "1") + step("x", "5") + step("f", "2"))))));
    writeFile(folder + "old.plist",
              plist(dict("animations", dict("old", text("delay", "2") + array("frames", "<string>f</string>")) +
                                           dict("lost", array("frames", "<string>x</string>")) + text("odd", ""))));
    AnimationCache* animations = AnimationCache::getInstance();
    for (const char* file : {"new.plist", "old.plist", "missing.plist"}) animations->addAnimationsWithFile(file);
    ASSERT_TRUE(animations->getAnimation("new") && animations->getAnimation("old"));
    EXPECT_EQ(animations->getAnimation("new")->getDuration(), 1.5f);
    EXPECT_EQ(animations->getAnimation("new")->getLoops(), 1u);
    EXPECT_EQ(animations->getAnimation("old")->getDuration(), 2);
    EXPECT_EQ(animations->getAnimation("lost"), nullptr);

    Sprite* sprite = Sprite::create();
    for (const int index : {1, 2, -1}) sprite->setDisplayFrameWithAnimationName("new", index);
    EXPECT_TRUE(sprite->isFrameDisplayed(cache()->getSpriteFrameByName("f")));

    animations->getAnimation("old")->setFrames(animations->getAnimation("new")->getFrames());
    EXPECT_EQ(animations->getAnimation("old")->getDuration(), 6);

    damage(readFile(folder + "new.plist"), [&](const std::string& bytes) {
        writeFile(folder + "new.plist", bytes);
        animations->addAnimationsWithFile("new.plist");
        return true;
    });
}

TEST_F(SpriteTest, BothReadersOfSheetsSurviveDamage) {
    for (const bool async : {false, true}) {
        damage(sheet(3, mesh("0 1 2 0 2 3") + text("anchor", "{0,1}")), [&](const std::string& bytes) {
            Sprite* sprite = spriteOfSheet(bytes, async);
            return sprite && look(sprite) != nothing;
        });
    }
}

TEST_F(SpriteTest, AnAtlasNodeShowsCellsSideBySide) {
    EXPECT_FALSE(AtlasNode::create("a.png", {17, 8}));
    AtlasNode* node = AtlasNode::create("a.png", {8, 8});
    node->showCells({2, 1});
    EXPECT_EQ(look(node), ".... ..BG .... ....");
    writeFile(folder + "b.png", squares(16, {0, 0xFFFFFF, 0xFF0000, 0}));
    node->setTexture(picture("b.png"));
    node->setQuadsToDraw(1);
    EXPECT_EQ(look(node), ".... ..R. .... ....");

    director->setContentScaleFactor(2);
    node->setIgnoreContentScaleFactor(true);
    ASSERT_TRUE(node->initWithTexture(picture(), {8, 8}));
    director->setContentScaleFactor(1);
    node->showCells({3, 0});
    EXPECT_EQ(look(node), ".... ..WR .... ....");
}

TEST_F(SpriteTest, AGifGivesAFrameForEachPicture) {
    using namespace std::string_literals;
    const std::string start = "GIF89a\1\0\1\0\x80\0\0\xFF\0\0\0\0\xFF"s, image = ",\0\0\0\0\1\0\1\0\0\2\2"s;
    writeFile(folder + "a.gif", start + image + "\x44\1\0"s + image + "\x4C\1\0;"s);
    const auto gif = GifFrameArray::create(folder + "a.gif");
    ASSERT_NE(gif, nullptr);
    std::string seen;
    for (SpriteFrame* frame : gif->getFrames()) {
        Sprite* sprite = Sprite::createWithSpriteFrame(frame);
        sprite->setScale(16);
        seen += look(sprite).substr(5, 4);
    }
    EXPECT_EQ(seen, ".RR..BB.");
    EXPECT_EQ(GifFrameArray::create(folder + "a.png"), nullptr);
}

TEST(PolygonInfo, ReversesItsOwnCopyOfAQuad) {
    engine::TexturedQuad quad;
    quad.setRect({0, 0, 2, 3}, {}, {});
    engine::PolygonInfo reversed, plain;
    reversed.setQuad(&quad);
    plain.setQuad(&quad);
    for (int i = 0; i < 2; ++i) reversed.setWindingReversed(true);
    EXPECT_EQ(std::abs(plain.getArea()), 6);
    EXPECT_EQ(reversed.getArea(), -plain.getArea());
}
