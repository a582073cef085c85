#include "scene/Director.h"
#include "support/ScriptTest.h"

using namespace engine;

class CDisplayLinkDirectorTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        Director::getInstance()->setWinSize({100, 100});
        Director::getInstance()->setNotRender(true);
        run("from C_object import *\nd = CDisplayLinkDirector.GetInstance()");
    }
    void TearDown() override {
        Director::getInstance()->reset();
        Director::getInstance()->startOver();
        Director::getInstance()->setNotRender(false);
        ScriptTest::TearDown();
    }
};

TEST_F(CDisplayLinkDirectorTest, ShowsOneSceneAfterAnother) {
    run("first, second = CScene(), CScene()\n"
        "first.AddChild(CNode())\n"
        "d.RunWithScene(first)");
    Director::getInstance()->drawScene();
    EXPECT_EQ(eval("d.GetRunningScene() is first, d is CDisplayLinkDirector.GetInstance()"), "(True, True)");
    run("d.RunWithScene(second)\ndel first\nd.RunWithScene(None)");
    Director::getInstance()->drawScene();
    EXPECT_EQ(eval("d.GetRunningScene() is second"), "True");
}

TEST_F(CDisplayLinkDirectorTest, KeepsSettingsAndTargets) {
    run("d.SetConfigInfo('3d.animate_quality', 2); d.SetConfigInfo('unknown', 5)");
    EXPECT_EQ(eval("d.GetConfigInfo('3d.animate_quality'), d.GetConfigInfo('unknown')"), "(2, None)");
    EXPECT_EQ(eval("d.SetAutoRecoverOpenGL(1, reload=0)"), "None");
    run("class Heard(list):\n"
        "    def method(self, *arguments): self.append(arguments)\n"
        "heard = Heard()\n"
        "d.SetAppEnterBackTarget(heard.method)\n"
        "d.SetAppEnterBackTarget(5)");
    Director::getInstance()->getScriptHooks().applicationDidEnterBackground();
    run("d.SetAppEnterBackTarget(None)");
    Director::getInstance()->getScriptHooks().applicationDidEnterBackground();
    EXPECT_EQ(eval("heard"), "[()]");
}
