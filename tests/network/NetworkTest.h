#pragma once

#include "support/ScriptTest.h"

/// Plays both sides in Python: the client through its script modules, the server through the library's sockets. The
/// lines have `until(condition, *work)`, which lets frames pass, `check(found, expected)`, `calls` and
/// `note(name)`, a callback that adds its call to them, `listener` with its `port`, and an empty `folder`.
class NetworkTest : public ScriptTest {
protected:
    void SetUp() override;
    void TearDown() override;
    /// With any indentation; the test fails when they raise.
    void play(const std::string& lines);

    std::string folder;
};
