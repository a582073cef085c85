#pragma once

#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "base/Scheduler.h"
#include "files/FileUtils.h"
#include "support/ScriptTest.h"
#include "support/Tone.h"
#include "support/WrittenMix.h"
#include "support/files.h"
#include "support/tempFolder.h"

/// A resource folder of its own, and an ear on the mix.
class AudioTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        engine::FileUtils::getInstance()->setResourceRootPath(folder);
    }

    void resource(const std::string& name, const std::string& content) const { writeFile(folder + name, content); }

    /// Does the main thread's share of background work until the condition holds; false after 30 seconds.
    template <typename Condition>
    static bool runUntil(Condition holds) {
        using namespace std::chrono_literals;
        const auto deadline = std::chrono::steady_clock::now() + 30s;
        while (!holds()) {
            if (std::chrono::steady_clock::now() > deadline) return false;
            std::this_thread::sleep_for(2ms);
            engine::Scheduler::getMain()->performHandedOverFunctions();
        }
        return true;
    }

    /// How much of a Tone of this frequency is heard in the middle: 1 is all of it.
    static double share(const Recording& heard, double hertz) { return heard.level(hertz) / Tone::amplitude; }
    double share(double hertz) const { return share(mix.listen(), hertz); }
    bool comesToHear(double hertz) const {
        return mix.comesTo([hertz](const Recording& heard) { return share(heard, hertz) > 0.5; });
    }

    const std::string folder = tempFolder() + "sounds/";
    const WrittenMix& mix = WrittenMix::ofThisProcess();
};
