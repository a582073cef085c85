#include "text/distanceMap.h"

#include <algorithm>
#include <cmath>
#include <utility>

// The anti-aliased Euclidean distance transform: pixels on the edge tell from their coverage, and from the direction in
// which it changes, how far the edge is from their middle. Sweeps then carry the nearest edge pixel from neighbour to
// neighbour until nothing gets nearer.

namespace engine {

namespace {

constexpr double unreached = 1000000;

/// From the middle of a pixel to the edge that runs through it, seen in a direction, when the edge covers that much.
double distanceToEdge(double x, double y, double coverage) {
    if (x == 0 || y == 0) return 0.5 - coverage;
    const double length = std::hypot(x, y);
    const auto [small, large] = std::minmax({std::abs(x) / length, std::abs(y) / length});
    const double corner = 0.5 * small / large;
    if (coverage < corner) return 0.5 * (small + large) - std::sqrt(2 * small * large * coverage);
    if (coverage < 1 - corner) return (0.5 - coverage) * large;
    return -0.5 * (small + large) + std::sqrt(2 * small * large * (1 - coverage));
}

class DistanceTransform {
public:
    DistanceTransform(const std::vector<double>& coverage, int width, int height)
        : _coverage(coverage), _width(width), _height(height), _pixels(coverage.size()) {
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) start(x, y);
        }
        while (sweep()) {
        }
    }

    /// Outside of what is covered; 0 inside.
    double distance(size_t index) const { return std::max(_pixels[index].distance, 0.0); }

private:
    struct Pixel {
        double distance;
        // The direction in which the coverage grows.
        double gradientX = 0;
        double gradientY = 0;
        // From the nearest edge pixel to this one.
        int offsetX = 0;
        int offsetY = 0;
    };

    void start(int x, int y) {
        Pixel& pixel = _pixels[y * _width + x];
        const double coverage = _coverage[y * _width + x];
        if (coverage <= 0 || coverage >= 1) {
            pixel.distance = coverage <= 0 ? unreached : 0;
            return;
        }
        if (x > 0 && y > 0 && x < _width - 1 && y < _height - 1) findGradient(x, y, pixel);
        pixel.distance = distanceToEdge(pixel.gradientX, pixel.gradientY, coverage);
    }

    void findGradient(int x, int y, Pixel& pixel) const {
        constexpr double straight = 1.4142136;
        const double* middle = &_coverage[y * _width + x];
        const double* above = middle - _width;
        const double* below = middle + _width;
        const double gradientX = above[1] + below[1] - above[-1] - below[-1] + straight * (middle[1] - middle[-1]);
        const double gradientY = below[-1] + below[1] - above[-1] - above[1] + straight * (below[0] - above[0]);
        const double length = std::hypot(gradientX, gradientY);
        if (length == 0) return;
        pixel.gradientX = gradientX / length;
        pixel.gradientY = gradientY / length;
    }

    /// Takes over the neighbour's edge pixel when that is nearer.
    bool compare(int x, int y, int stepX, int stepY) {
        const int neighbourX = x + stepX, neighbourY = y + stepY;
        if (neighbourX < 0 || neighbourY < 0 || neighbourX >= _width || neighbourY >= _height) return false;
        Pixel& pixel = _pixels[y * _width + x];
        if (pixel.distance <= 0) return false;
        const Pixel& neighbour = _pixels[neighbourY * _width + neighbourX];
        const int offsetX = neighbour.offsetX - stepX, offsetY = neighbour.offsetY - stepY;

        const int edge = (y - offsetY) * _width + x - offsetX;
        const double coverage = std::clamp(_coverage[edge], 0.0, 1.0);
        if (coverage == 0) return false;
        const double distance = std::hypot(offsetX, offsetY) + distanceToEdge(offsetX, offsetY, coverage);
        if (distance >= pixel.distance - 0.001) return false;
        pixel.distance = distance;
        pixel.offsetX = offsetX;
        pixel.offsetY = offsetY;
        return true;
    }

    /// Once down and once up; false when nothing got nearer.
    bool sweep() {
        bool changed = false;
        for (const int down : {1, -1}) {
            for (int row = 0; row < _height; ++row) {
                const int y = down > 0 ? row : _height - 1 - row;
                for (int i = 0; i < _width; ++i) {
                    const int x = down > 0 ? i : _width - 1 - i;
                    for (const int side : {-1, 0, 1}) changed |= compare(x, y, side, -down);
                    changed |= compare(x, y, -down, 0);
                }
                for (int i = 0; i < _width; ++i) {
                    const int x = down > 0 ? _width - 1 - i : i;
                    changed |= compare(x, y, down, 0);
                }
            }
        }
        return changed;
    }

    const std::vector<double>& _coverage;
    int _width;
    int _height;
    std::vector<Pixel> _pixels;
};

}  // namespace

std::vector<uint8_t> buildDistanceMap(const std::vector<uint8_t>& coverage, int width, int height) {
    const int mapWidth = width + 2 * distanceMapSpread, mapHeight = height + 2 * distanceMapSpread;
    std::vector<double> covered(static_cast<size_t>(mapWidth) * mapHeight);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            covered[(y + distanceMapSpread) * mapWidth + x + distanceMapSpread] = coverage[y * width + x] / 255.0;
        }
    }
    const DistanceTransform outside(covered, mapWidth, mapHeight);
    std::vector<double> uncovered(covered.size());
    std::transform(covered.begin(), covered.end(), uncovered.begin(), [](double value) { return 1 - value; });
    const DistanceTransform inside(uncovered, mapWidth, mapHeight);

    std::vector<uint8_t> map(covered.size());
    for (size_t i = 0; i < map.size(); ++i) {
        const double value = 128 - 16 * (outside.distance(i) - inside.distance(i));
        map[i] = static_cast<uint8_t>(std::clamp(value, 0.0, 255.0));
    }
    return map;
}

}  // namespace engine
