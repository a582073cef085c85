#include <gmock/gmock.h>

#include "armature/Armature.h"
#include "armature/data/ArmatureDataManager.h"
#include "base/AsyncTaskPool.h"
#include "base/Scheduler.h"
#include "scene/Director.h"
#include "sprites/SpriteFrameCache.h"
#include "support/GLTest.h"
#include "support/Picture.h"
#include "support/armatureFiles.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;
using namespace engine::armature;
using std::string;
using testing::ElementsAre;

namespace {

class ArmatureLoading : public GLTest {
protected:
    void SetUp() override {
        Director::getInstance();
        write("sheet.plist", sheetOfOneFrame("body.png"));
        write("sheet.png", Picture{8, 8, std::vector<uint32_t>(64, 0xFF0000)}.png());
    }
    void TearDown() override { ArmatureDataManager::destroyInstance(); }

    static ArmatureDataManager& manager() { return *ArmatureDataManager::getInstance(); }
    static ArmatureData* hero() { return manager().getArmatureData("hero"); }
    static bool hasSheet() { return SpriteFrameCache::getInstance()->getSpriteFrameByName("body.png"); }

    static string write(const string& name, const string& content = heroJson) {
        const string path = tempFolder() + "loading/" + name;
        writeFile(path, content);
        return path;
    }
    void loadLater(const string& path) {
        manager().addArmatureFileInfoAsync(path, [this](float progress) { heard.push_back(progress); });
    }
    static void finishLoads() {
        AsyncTaskPool::getInstance()->tasks(AsyncTaskPool::TaskType::IO).waitUntilIdle();
        Director::getInstance()->getScheduler()->update(0);
    }

    std::vector<float> heard;
};

}  // namespace

TEST_F(ArmatureLoading, AFileIsReadOnceByItsExtension) {
    manager().addArmatureFileInfo(write("hero.json.old"));
    EXPECT_FALSE(hero());
    const string path = write("Hero.ExportJson");
    manager().addArmatureFileInfo(path);
    const RefPtr<ArmatureData> first = hero();
    ASSERT_TRUE(first);
    manager().addArmatureFileInfo(path);
    EXPECT_EQ(hero(), first.get());
    SpriteFrameCache::getInstance()->removeUnusedSpriteFrames();
    EXPECT_TRUE(hasSheet());
}

TEST_F(ArmatureLoading, TheLogSaysWhatIsWrong) {
    testing::internal::CaptureStdout();
    for (const char* content : {"{5", "{}"}) manager().addArmatureFileInfo(write(content + string(".json"), content));
    Armature::create("heor")->getAnimation()->play("wlak");
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::AllOf(testing::HasSubstr("{5.json: Missing a name for object member. (1)"),
                               testing::HasSubstr("no armature, animation or texture: " + tempFolder()),
                               testing::HasSubstr("no armature has the name heor"),
                               testing::HasSubstr("there is no animation wlak")));
}

TEST_F(ArmatureLoading, NamesAndSheetsGoWithTheirLastFile) {
    const string paths[] = {write("one.json"), write("two.c2b", armatureFile(heroJson, ".c2b"))};
    for (const int first : {0, 1}) {
        for (const string& path : paths) manager().addArmatureFileInfo(path);
        manager().removeArmatureFileInfo(paths[first]);
        EXPECT_TRUE(hero());
        EXPECT_TRUE(hasSheet());
        manager().removeArmatureFileInfo(paths[1 - first]);
        EXPECT_FALSE(hero());
        EXPECT_FALSE(hasSheet());
    }
}

TEST_F(ArmatureLoading, BackgroundLoadsReportProgressAndAFailedOneCanBeRepeated) {
    const string broken = write("late.json", "{");
    const string sound = write("hero.csb", compressedCsb(armatureFile(heroJson, ".csb")));
    loadLater(broken);
    loadLater(sound);
    finishLoads();
    EXPECT_TRUE(hasSheet());
    loadLater(sound);
    EXPECT_THAT(heard, ElementsAre(0.5, 1, 1));

    manager().removeArmatureFileInfo(sound);
    manager().addArmatureFileInfo(write("late.json"));
    EXPECT_TRUE(hero());
}

TEST_F(ArmatureLoading, AFileOnItsWayIsNotThereYet) {
    const string path = write("hero.json");
    std::vector<bool> hadHero;
    const auto ask = [&] {
        manager().addArmatureFileInfoAsync(path, [&](float) { hadHero.push_back(hero() != nullptr); });
    };
    ask();
    ask();
    EXPECT_THAT(hadHero, ElementsAre());
    finishLoads();
    EXPECT_THAT(hadHero, ElementsAre(true, true));

    manager().removeArmatureFileInfo(path);
    ask();
    manager().addArmatureFileInfo(path);
    const RefPtr<ArmatureData> direct = hero();
    EXPECT_TRUE(direct);
    finishLoads();
    EXPECT_EQ(hero(), direct.get());
    EXPECT_EQ(hadHero.size(), 3);
}

TEST_F(ArmatureLoading, AnOvertakenLoadAddsNothing) {
    const string path = write("hero.json");
    loadLater(path);
    manager().removeArmatureFileInfo(path);
    finishLoads();
    EXPECT_FALSE(hero());
    EXPECT_THAT(heard, ElementsAre(1));

    manager().addArmatureFileInfoAsync(path, [](float) { ArmatureDataManager::destroyInstance(); });
    for (int i = 0; i < 50; ++i) loadLater(write(std::to_string(i) + ".json"));
    finishLoads();
    EXPECT_FALSE(hero());
    EXPECT_FALSE(hasSheet());
    EXPECT_THAT(heard, ElementsAre(1));
}

TEST_F(ArmatureLoading, XmlAnimatesAnArmatureOfAnEarlierLoad) {
    loadLater(write("hero.json"));
    loadLater(
        write("more.xml", "<a><animations><animation name='hero'><mov name='run'/></animation></animations></a>"));
    finishLoads();
    ASSERT_TRUE(manager().getAnimationData("hero"));
    EXPECT_THAT(manager().getAnimationData("hero")->movementNames, ElementsAre("run"));
}
