#pragma once

#include <gmock/gmock.h>

#include <cstdlib>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/Scheduler.h"
#include "support/ScriptTest.h"
#include "support/tempFolder.h"

/// Script lines with "C_object" at hand and a function `hear` that notes its calls, in a bundle of the tests' own.
class ServiceTest : public ScriptTest {
protected:
    static void SetUpTestSuite() {
        setenv("ENGINE_BUNDLE", tempFolder().c_str(), true);
        ScriptTest::SetUpTestSuite();
    }
    void SetUp() override {
        ScriptTest::SetUp();
        run("from C_object import *\n"
            "calls = []\n"
            "def hear(*arguments): calls.append(arguments)");
    }
    void TearDown() override {
        PyDict_Clear(names.get());  // Its functions hold it.
        ScriptTest::TearDown();
        endFrame();
    }

    static void endFrame() {
        engine::Scheduler::getMain()->performHandedOverFunctions();
        engine::PoolManager::getInstance()->getCurrentPool()->clear();
        engine::DeleteQueue::getInstance().flush();
    }
    /// The calls up to the end of this frame, since the last time.
    std::string heard() {
        endFrame();
        const std::string calls = eval("calls");
        run("del calls[:]");
        return calls;
    }
    void expect(std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [expression, result] : cases) EXPECT_EQ(eval(expression), result) << expression;
    }
    static std::string outputOf(const std::function<void()>& action) {
        testing::internal::CaptureStdout();
        action();
        return testing::internal::GetCapturedStdout();
    }
    std::string outputOf(const char* lines) {
        return outputOf([&] { EXPECT_TRUE(run(lines)); });
    }
};
