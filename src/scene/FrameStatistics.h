#pragma once

#include <string>

namespace engine {

/// The figures shown in the corner of the window: frame rate and cost, draw calls, vertices.
class FrameStatistics {
public:
    // Once a frame; times in seconds.
    void addFrame(float deltaTime);
    /// What the frame itself took, without the wait for the next one.
    void addCost(float seconds) { _secondsPerFrame = _secondsPerFrame * 0.6f + seconds * 0.4f; }
    void setDrawn(unsigned long drawCalls, unsigned long vertices);

    float getFrameRate() const { return 1 / _smoothedDeltaTime; }
    float getSecondsPerFrame() const { return _secondsPerFrame; }
    const std::string& getFrameText() const { return _frameText; }
    const std::string& getDrawCallsText() const { return _drawCallsText; }
    const std::string& getVerticesText() const { return _verticesText; }

private:
    float _smoothedDeltaTime = 0.016f;
    float _secondsPerFrame = 0;
    float _sinceFrameText = 0;
    unsigned long _drawCalls = 0;
    unsigned long _vertices = 0;
    std::string _frameText = "00.0";
    std::string _drawCallsText = "000";
    std::string _verticesText = "00000";
};

}  // namespace engine
