#pragma once

#include "base/RefPtr.h"
#include "math/Vec2.h"

namespace engine {

class FrameStatistics;
class LabelAtlas;
class Renderer;

/// The frame's figures in the lower left corner of the window.
class StatisticsDisplay {
public:
    /// Gives the Director one.
    static void install();

    StatisticsDisplay();
    ~StatisticsDisplay();
    void draw(const FrameStatistics& statistics, Renderer& renderer);

private:
    void makeLabels();

    // From top to bottom.
    RefPtr<LabelAtlas> _vertices;
    RefPtr<LabelAtlas> _drawCalls;
    RefPtr<LabelAtlas> _frame;
    float _scale = 0;
    /// Of a design point, in pixels.
    Vec2 _pointSize;
};

}  // namespace engine
