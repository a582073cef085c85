#include "renderer/textures/RectsPak.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "base/utils.h"

namespace engine {

using Rects = std::vector<PackRect>;

static constexpr int64_t worst = std::numeric_limits<int64_t>::max();

static int64_t areaOf(int width, int height) {
    return int64_t{width} * height;
}

static bool contains(const PackRect& outer, const PackRect& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.x + inner.width <= outer.x + outer.width &&
           inner.y + inner.height <= outer.y + outer.height;
}

static bool overlap(const PackRect& a, const PackRect& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

/// In constant time; the last one takes its place.
static void removeAt(Rects& rects, size_t index) {
    rects[index] = rects.back();
    rects.pop_back();
}

/// Leaves out a free rectangle that lies in one of the first `count`, or replaces the one that lies in it. The pieces
/// of one cut can't lie in each other, so they needn't be compared.
static void addFreeRect(Rects& rects, const PackRect& added, size_t count) {
    for (size_t i = 0; i < count; ++i) {
        if (contains(rects[i], added)) return;
        if (!contains(added, rects[i])) continue;
        rects[i] = added;
        return;
    }
    rects.push_back(added);
}

void RectsPak::reset(int width, int height) {
    _placed.clear();
    _pending.clear();
    resetFreeRects(width, height);
    _heuristic = Heuristic::SHORT_SIDE;
}

void RectsPak::resetFreeRects(int width, int height) {
    _width = width;
    _height = height;
    _free = {{width, height}};
}

void RectsPak::addNewRect(int width, int height, int key) {
    constexpr int longest = 1 << 20;  // Far beyond any texture, and sums and products of sides stay in range.
    if (std::min(width, height) < 1 || std::max(width, height) > longest) return;
    _pending.push_back({width, height, key});
}

void RectsPak::setHeuristic(int number) {
    _heuristic = number >= 1 && number <= 4 ? static_cast<Heuristic>(number) : Heuristic::SHORT_SIDE;
}

float RectsPak::occupancy() const {
    int64_t taken = 0;
    for (const PackRect& rect : _placed) taken += areaOf(rect.width, rect.height);
    const int64_t area = areaOf(_width, _height);
    return area == 0 ? 0 : static_cast<float>(taken) / static_cast<float>(area);
}

// --- Placing ---

void RectsPak::insertRects() {
    placeAll(_pending);
}

bool RectsPak::testInsert() {
    _placed.clear();
    _testOut = _pending;
    return placeAll(_testOut);
}

/// Moves rectangles into the box until none of the rest fits; true when none is left.
bool RectsPak::placeAll(Rects& rects) {
    while (!rects.empty()) {
        Placement best{{}, {worst, worst}};
        size_t chosen = rects.size();
        for (size_t i = 0; i < rects.size(); ++i) {
            const Placement placement = findPlacement(rects[i]);
            if (placement.score >= best.score) continue;
            best = placement;
            chosen = i;
        }
        if (chosen == rects.size()) return false;
        place(best.rect);
        removeAt(rects, chosen);
    }
    return true;
}

RectsPak::Placement RectsPak::findPlacement(const PackRect& rect) const {
    Placement best{{}, {worst, worst}};
    const auto tryIn = [&](const PackRect& free, int width, int height, bool rotated) {
        if (free.width < width || free.height < height) return;
        const PackRect placed{width, height, rect.key, free.x, free.y, rotated};
        const Score score = rate(free, placed);
        if (score < best.score) best = {placed, score};
    };
    for (const PackRect& free : _free) {
        tryIn(free, rect.width, rect.height, false);
        tryIn(free, rect.height, rect.width, true);
    }
    return best;
}

RectsPak::Score RectsPak::rate(const PackRect& free, const PackRect& rect) const {
    const auto [shorter, longer] = std::minmax({free.width - rect.width, free.height - rect.height});
    switch (_heuristic) {
        case Heuristic::LONG_SIDE:
            return {longer, shorter};
        case Heuristic::BOTTOM_LEFT:
            return {rect.y + rect.height, rect.x};
        case Heuristic::CONTACT_POINT:
            return {-contactLength(rect), worst};
        case Heuristic::AREA:
            return {areaOf(free.width, free.height) - areaOf(rect.width, rect.height), shorter};
        default:
            return {shorter, longer};
    }
}

/// How much of its outline touches the box and what lies in it.
int RectsPak::contactLength(const PackRect& rect) const {
    const int right = rect.x + rect.width, top = rect.y + rect.height;
    int length = 0;
    if (rect.x == 0 || right == _width) length += rect.height;
    if (rect.y == 0 || top == _height) length += rect.width;
    for (const PackRect& other : _placed) {
        const int otherRight = other.x + other.width, otherTop = other.y + other.height;
        if (otherRight == rect.x || other.x == right) {
            length += std::max(0, std::min(top, otherTop) - std::max(rect.y, other.y));
        }
        if (otherTop == rect.y || other.y == top) {
            length += std::max(0, std::min(right, otherRight) - std::max(rect.x, other.x));
        }
    }
    return length;
}

void RectsPak::place(const PackRect& rect) {
    _pieces.clear();
    for (size_t i = 0; i < _free.size();) {
        if (!overlap(_free[i], rect)) {
            ++i;
            continue;
        }
        cutFreeRect(_free[i], rect);
        removeAt(_free, i);
    }
    const size_t untouched = _free.size();
    for (const PackRect& piece : _pieces) addFreeRect(_free, piece, untouched);
    _placed.push_back(rect);
}

/// Keeps what is left of a free rectangle on each side of a placement.
void RectsPak::cutFreeRect(const PackRect& free, const PackRect& rect) {
    const size_t before = _pieces.size();
    const int right = rect.x + rect.width, top = rect.y + rect.height;
    const int freeRight = free.x + free.width, freeTop = free.y + free.height;
    const auto keep = [&](int x, int y, int width, int height) {
        if (width > 0 && height > 0) addFreeRect(_pieces, {width, height, 0, x, y}, before);
    };
    keep(free.x, free.y, rect.x - free.x, free.height);
    keep(right, free.y, freeRight - right, free.height);
    keep(free.x, free.y, free.width, rect.y - free.y);
    keep(free.x, top, free.width, freeTop - top);
}

// --- Looking for a box ---

static std::pair<int, int> longestSides(const Rects& rects) {
    int longSide = 0, shortSide = 0;
    for (const PackRect& rect : rects) {
        longSide = std::max({longSide, rect.width, rect.height});
        shortSide = std::max(shortSide, std::min(rect.width, rect.height));
    }
    return {longSide, shortSide};
}

std::pair<int, int> RectsPak::measureRects() {
    _totalArea = 0;
    for (const PackRect& rect : _pending) _totalArea += areaOf(rect.width, rect.height);
    return longestSides(_pending);
}

bool RectsPak::tryBoxSize(int width, int height) {
    if (areaOf(width, height) < _totalArea) return false;
    resetFreeRects(width, height);
    return testInsert();
}

void RectsPak::anySizeInsert() {
    auto [width, height] = measureRects();
    while (true) {
        resetFreeRects(width, height);
        if (testInsert()) return;
        // Room for the largest of those left over, above the box or beside it: the size whose area is closer to what
        // is needed.
        const auto [longSide, shortSide] = longestSides(_testOut);
        const int higher = height + shortSide, wider = width + shortSide;
        const int widthBelow = std::max(longSide, width), heightBeside = std::max(longSide, height);
        if (std::abs(_totalArea - areaOf(widthBelow, higher)) < std::abs(_totalArea - areaOf(wider, heightBeside))) {
            width = widthBelow;
            height = higher;
        } else {
            width = wider;
            height = heightBeside;
        }
    }
}

bool RectsPak::pot2SizeInsert() {
    const auto [longSide, shortSide] = measureRects();
    _triedSizes.clear();
    const BoxSize size = findPowerOfTwoSize(ccNextPOT(longSide), ccNextPOT(shortSide));
    resetFreeRects(size.width, size.height);
    return testInsert();
}

/// Doubles one side or the other until all fits, and takes the smallest box that this leads to.
RectsPak::BoxSize RectsPak::findPowerOfTwoSize(int width, int height) {
    const auto smallerOf = [](const BoxSize& a, const BoxSize& b) {
        if (a.area != b.area) return a.area < b.area ? a : b;
        return a.width - a.height < b.width - b.height ? a : b;
    };
    constexpr int longest = 1 << 29;  // So that an int holds twice of what is asked next.
    if (std::max(width, height) > longest) return {width, height, worst};
    if (areaOf(width, height) < _totalArea) {
        const BoxSize wider = findPowerOfTwoSize(width * 2, height);
        return width == height ? wider : smallerOf(wider, findPowerOfTwoSize(width, height * 2));
    }
    const auto [shorter, longer] = std::minmax({width, height});
    const auto [tried, isNew] = _triedSizes.try_emplace({longer, shorter}, BoxSize{longer, shorter, worst});
    if (!isNew) return tried->second;
    resetFreeRects(width, height);
    if (testInsert()) {
        tried->second.area = areaOf(width, height);
        return tried->second;
    }
    const BoxSize wider = findPowerOfTwoSize(width * 2, height);
    return smallerOf(wider, findPowerOfTwoSize(width, height * 2));
}

bool RectsPak::pot2SizeQuick() {
    const auto [longSide, shortSide] = measureRects();
    const BoxSize size = findPowerOfTwoSizeQuick(ccNextPOT(longSide), ccNextPOT(shortSide));
    resetFreeRects(size.width, size.height);
    return testInsert();
}

/// Doubles both sides until all fits, then tries to halve one again.
RectsPak::BoxSize RectsPak::findPowerOfTwoSizeQuick(int width, int height) {
    while (!tryBoxSize(width, height)) {
        width *= 2;
        height *= 2;
    }
    // The half that is closer to a square comes first.
    if (std::abs(width - height / 2) > std::abs(width / 2 - height)) std::swap(width, height);
    if (tryBoxSize(width, height / 2)) return {width, height / 2};
    if (tryBoxSize(width / 2, height)) return {width / 2, height};
    return {width, height};
}

}  // namespace engine
