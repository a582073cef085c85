#include "scene/FrameStatistics.h"

#include "base/StringUtils.h"

namespace engine {

void FrameStatistics::addFrame(float deltaTime) {
    _smoothedDeltaTime = _smoothedDeltaTime * 0.6f + deltaTime * 0.4f;
    _sinceFrameText += deltaTime;
    if (_sinceFrameText > 0.1f) {
        _frameText = StringUtils::format("%.1f / %.3f", getFrameRate(), _secondsPerFrame);
        _sinceFrameText = 0;
    }
}

void FrameStatistics::setDrawn(unsigned long drawCalls, unsigned long vertices) {
    if (drawCalls != _drawCalls) {
        _drawCalls = drawCalls;
        _drawCallsText = StringUtils::format("GL calls:%6lu", drawCalls);
    }
    if (vertices != _vertices) {
        _vertices = vertices;
        _verticesText = StringUtils::format("GL verts:%6lu", vertices);
    }
}

}  // namespace engine
