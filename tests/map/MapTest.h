#pragma once

#include <gmock/gmock.h>

#include <chrono>

#include "map/mapFiles.h"
#include "support/ScriptTest.h"

/// Script lines on a map, in a window of 320 x 240, with time stepped by hand. They find `manager`, `scene`, `hero`,
/// the module `map`, and after `enter()` the map as `m`. What the hero and the module hear is in `events`;
/// `heard(name)` picks from it, and `hooks[name]` is called the next time that is heard.
class MapTest : public ScriptTest {
protected:
    void SetUp() override;
    void TearDown() override;

    /// The map "t": free grids and tiles of 256 pixels.
    void writeMap(int columns, int rows);
    void write(const std::string& name, const std::string& content);
    void frames(int count, float seconds = 1 / 60.0f);
    /// Lets frames pass, for as long as the loader thread may need, until the expression is true.
    void framesUntil(const std::string& expression);
    /// Of the clock that time-outs go by: frames don't move it.
    static inline std::chrono::steady_clock::time_point now;

    std::string folder;
};
