#pragma once

#include <gtest/gtest.h>

/// Gives every test a current GL context: one hidden window for the whole process.
class GLTest : public testing::Test {
protected:
    static constexpr int width = 320;
    static constexpr int height = 240;

    static void SetUpTestSuite();
    static void TearDownTestSuite();
};
