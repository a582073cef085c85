#pragma once

#include <gtest/gtest.h>

#include <string>

#include "script/PyOwned.h"

/// Runs Python lines beside the engine: one interpreter for the whole process, a fresh namespace for each test.
class ScriptTest : public testing::Test {
protected:
    static void SetUpTestSuite();
    void SetUp() override;
    void TearDown() override;

    /// Makes an object known to the lines; takes over the reference.
    void set(const char* name, PyObject* object);
    /// False, with the error printed, when the lines raise.
    bool run(const std::string& lines);
    /// The repr of an expression, or the type name of the error it raises.
    std::string eval(const std::string& expression);

    engine::PyOwned names;
};
