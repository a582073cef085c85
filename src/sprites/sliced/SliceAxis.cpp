#include "sprites/sliced/SliceAxis.h"

#include <algorithm>
#include <cmath>

namespace engine::extension {

/// Also for what is no number.
static float within(float value, float low, float high) {
    return std::fmin(std::fmax(value, low), high);
}

SliceAxis::SliceAxis(const Picture& picture, float length, bool tiled) {
    const float centreStart = within(picture.centreStart, 0, picture.length);
    const float centreEnd = within(picture.centreStart + picture.centreLength, centreStart, picture.length);
    const float centre = centreEnd - centreStart;
    _length = std::fmax(length, picture.length - centre);
    _tileLength = tiled ? centre : 0;

    const float growth = _length - picture.length;
    const float first = picture.trimmedStart, last = first + picture.trimmedLength;
    const float cuts[] = {first, within(centreStart, first, last), within(centreEnd, first, last), last};
    for (int i = 0; i < 4; ++i) {
        // How much of the growth lies before the cut. A centre of no length has it all between its two edges.
        const float share = centre > 0               ? within((cuts[i] - centreStart) / centre, 0, 1)
                            : cuts[i] == centreStart ? i >= 2
                                                     : cuts[i] > centreStart;
        _edges[i] = {cuts[i] + growth * share, cuts[i] - first};
    }
}

double SliceAxis::countTiles() const {
    return isTiled() ? std::ceil(static_cast<double>(_edges[2].place - _edges[1].place) / _tileLength) : 1;
}

std::vector<SliceAxis::Line> SliceAxis::makeLines(bool withCentre) const {
    std::vector<Line> lines;
    const auto addStrip = [&](Line from, Line to) {
        if (!(to.place > from.place)) return;
        // Neighbours share a line, unless the picture starts over there.
        if (lines.empty() || lines.back().place != from.place || lines.back().source != from.source) {
            lines.push_back({from.place, from.source, false});
        }
        lines.push_back(to);
    };
    const Line &start = _edges[1], &end = _edges[2];
    addStrip(_edges[0], start);
    if (withCentre && !isTiled()) addStrip(start, end);
    const int tiles = withCentre && isTiled() ? static_cast<int>(countTiles()) : 0;
    for (int tile = 0; tile < tiles; ++tile) {
        const float from = start.place + static_cast<float>(tile) * _tileLength;
        const float to = std::min(start.place + static_cast<float>(tile + 1) * _tileLength, end.place);
        addStrip({from, start.source}, {to, std::lerp(start.source, end.source, (to - from) / _tileLength)});
    }
    addStrip(end, _edges[3]);
    return lines;
}

}  // namespace engine::extension
