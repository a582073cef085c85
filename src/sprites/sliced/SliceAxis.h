#pragma once

#include <array>
#include <vector>

namespace engine::extension {

/// One axis of a picture, cut into a low cap, a centre and a high cap, and laid out for another length. All in points,
/// counting to the right or upwards.
class SliceAxis {
public:
    struct Picture {
        float length;  // Untrimmed.
        // Where the part that the texture has begins, and how long it is.
        float trimmedStart;
        float trimmedLength;
        float centreStart;
        float centreLength;
    };
    /// Across the picture: where it is drawn, and where it lies in the trimmed picture.
    struct Line {
        float place;
        float source;
        /// Is the strip between the line before and this one drawn?
        bool endsStrip = true;
    };

    /// A centre of no length is never tiled.
    SliceAxis(const Picture& picture, float length, bool tiled);

    /// Never less than the caps.
    float getLength() const { return _length; }
    bool isTiled() const { return _tileLength > 0; }
    /// Of the slices 0 to 2, and 3 for the end of the last.
    const Line& getStart(int slice) const { return _edges[slice]; }
    /// How many strips the centre takes. Lengths come from scripts: no whole number is wide enough.
    double countTiles() const;
    /// Of the whole axis, or of the caps alone.
    std::vector<Line> makeLines(bool withCentre) const;

private:
    std::array<Line, 4> _edges;
    float _length;
    float _tileLength;
};

}  // namespace engine::extension
