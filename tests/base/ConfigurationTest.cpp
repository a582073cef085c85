#include "base/Configuration.h"

#include <gtest/gtest.h>

#include "base/Scheduler.h"
#include "base/log.h"

using namespace engine;

class ConfigurationTest : public testing::Test {
protected:
    ConfigurationTest() {
        Configuration::destroyInstance();
        Configuration::reloadLitShaders = [this] { ++reloads; };
    }
    ~ConfigurationTest() override { Configuration::reloadLitShaders = nullptr; }
    static void runTasks() { Scheduler::getMain()->update(0); }

    Configuration& configuration() { return *Configuration::getInstance(); }
    int reloads = 0;
};

TEST_F(ConfigurationTest, ChangesSettingsOnly) {
    configuration().setValue("gl.supports_NPOT", true);
    configuration().updateDictValue("gl.supports_vao", true);
    configuration().updateDictValue("3d.animate_quality", 1);
    configuration().updateDictValue("gl.supports_NPOT", false);
    configuration().updateDictValue("of_no_use", 1);
    EXPECT_TRUE(configuration().supportsShareableVAO());
    EXPECT_EQ(configuration().getAnimateQuality(), 1);
    EXPECT_TRUE(configuration().getValue("gl.supports_NPOT").asBool());
    EXPECT_TRUE(configuration().getValue("of_no_use").isNull());

    configuration().updateDictValue("gl_err_check", true);
    EXPECT_TRUE(isGLErrorCheckEnabled());
    configuration().updateDictValue("gl_err_check", "0");
    EXPECT_FALSE(isGLErrorCheckEnabled());
}

TEST_F(ConfigurationTest, ReloadsLitShadersOnceForAllChanges) {
    configuration().updateDictValue("3d.max_dir_light", configuration().getMaxSupportDirLightInShader());
    runTasks();
    EXPECT_EQ(reloads, 0);
    configuration().updateDictValue("3d.max_point_light", 2);
    configuration().updateDictValue("3d.max_spot_light", 3);
    runTasks();
    EXPECT_EQ(reloads, 1);
    EXPECT_EQ(configuration().getMaxSupportPointLightInShader(), 2);
}

TEST_F(ConfigurationTest, FilesAddWhatIsUnknown) {
    configuration().setValue("gl.vendor", "theirs");
    ValueMap file{{"metadata", ValueMap{{"format", 2}}},
                  {"data", ValueMap{{"gl.vendor", "mine"}, {"engine.fps", 30}, {"3d.max_dir_light", 4}}}};
    configuration().loadConfig(file);
    EXPECT_TRUE(configuration().getValue("engine.fps").isNull());
    file["metadata"].asValueMap()["format"] = 1;
    configuration().loadConfig(file);
    EXPECT_EQ(configuration().getValue("engine.fps").asInt(), 30);
    EXPECT_EQ(configuration().getValue("gl.vendor").asString(), "theirs");
    EXPECT_EQ(configuration().getMaxSupportDirLightInShader(), 4);
    EXPECT_EQ(configuration().getValue("3d.animate_quality").asInt(), 2);
}
