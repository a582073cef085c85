#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

namespace engine {

/// A rectangle to be placed, or placed with its lower left corner at (x, y).
struct PackRect {
    int width = 0;
    int height = 0;
    /// The caller's own name for it.
    int key = 0;
    int x = 0;
    int y = 0;
    /// Lies on its side: width and height are those it has in the box.
    bool rotated = false;
};

/// Packs rectangles into a box, or looks for a box that holds them all.
///
/// The free room is kept as the largest free rectangles there are, which overlap one another. In each step every
/// rectangle that is left is tried in every free one, upright and on its side, and the best placement of all is made.
/// That cuts the free rectangles it touches into up to four smaller ones each.
class RectsPak {
public:
    enum class Heuristic { SHORT_SIDE, LONG_SIDE, BOTTOM_LEFT, CONTACT_POINT, AREA };

    RectsPak(int width, int height) { reset(width, height); }
    /// Forgets all rectangles.
    void reset(int width, int height);
    /// Empties the box and gives it a size. What was placed stays listed.
    void resetFreeRects(int width, int height);
    /// Rectangles without an area are left out.
    void addNewRect(int width, int height, int key);
    /// What makes a placement a good one: 1 to 4 as above, any other number the short side.
    void setHeuristic(int number);

    /// Places what fits; the rest stays outside.
    void insertRects();
    /// Tries the rectangles outside without taking them in; true when all fit.
    bool testInsert();
    // These three look for a small box first, then do the same in it.
    void anySizeInsert();
    /// Sides that are powers of two.
    bool pot2SizeInsert();
    /// The same, trying fewer sizes.
    bool pot2SizeQuick();

    int getWidth() const { return _width; }
    int getHeight() const { return _height; }
    /// The part of the box that is taken.
    float occupancy() const;
    const std::vector<PackRect>& getRectInBox() const { return _placed; }
    const std::vector<PackRect>& getRectOutBox() const { return _pending; }
    /// What didn't fit in the last test.
    const std::vector<PackRect>& getTestOutBox() const { return _testOut; }

private:
    /// Lower is better; the second number decides between equal first ones.
    using Score = std::pair<int64_t, int64_t>;
    struct Placement {
        PackRect rect;
        Score score;
    };
    struct BoxSize {
        int width = 0;
        int height = 0;
        int64_t area = 0;
    };

    bool placeAll(std::vector<PackRect>& rects);
    Placement findPlacement(const PackRect& rect) const;
    Score rate(const PackRect& free, const PackRect& rect) const;
    int contactLength(const PackRect& rect) const;
    void place(const PackRect& rect);
    void cutFreeRect(const PackRect& free, const PackRect& rect);

    /// The longest long side and the longest short side.
    std::pair<int, int> measureRects();
    bool tryBoxSize(int width, int height);
    BoxSize findPowerOfTwoSize(int width, int height);
    BoxSize findPowerOfTwoSizeQuick(int width, int height);

    int _width = 0;
    int _height = 0;
    int64_t _totalArea = 0;  // of the pending ones, when last measured
    Heuristic _heuristic = Heuristic::SHORT_SIDE;
    std::vector<PackRect> _placed;
    std::vector<PackRect> _pending;
    std::vector<PackRect> _testOut;
    std::vector<PackRect> _free;
    std::vector<PackRect> _pieces;  // of the free rectangles that one placement cuts
    std::map<std::pair<int, int>, BoxSize> _triedSizes;
};

}  // namespace engine
