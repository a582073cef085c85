#include "particle3d/affectors/forces/PSNoise3D.h"

#include <algorithm>
#include <cmath>

namespace engine {

const std::array<uint8_t, 256> PSNoise3D::permutation = {
    151, 160, 137, 91,  90,  15,  131, 13,  201, 95,  96,  53,  194, 233, 7,   225, 140, 36,  103, 30,  69,  142,
    8,   99,  37,  240, 21,  10,  23,  190, 6,   148, 247, 120, 234, 75,  0,   26,  197, 62,  94,  252, 219, 203,
    117, 35,  11,  32,  57,  177, 33,  88,  237, 149, 56,  87,  174, 20,  125, 136, 171, 168, 68,  175, 74,  165,
    71,  134, 139, 48,  27,  166, 77,  146, 158, 231, 83,  111, 229, 122, 60,  211, 133, 230, 220, 105, 92,  41,
    55,  46,  245, 40,  244, 102, 143, 54,  65,  25,  63,  161, 1,   216, 80,  73,  209, 76,  132, 187, 208, 89,
    18,  169, 200, 196, 135, 130, 116, 188, 159, 86,  164, 100, 109, 198, 173, 186, 3,   64,  52,  217, 226, 250,
    124, 123, 5,   202, 38,  147, 118, 126, 255, 82,  85,  212, 207, 206, 59,  227, 47,  16,  58,  17,  182, 189,
    28,  42,  223, 183, 170, 213, 119, 248, 152, 2,   44,  154, 163, 70,  221, 153, 101, 155, 167, 43,  172, 9,
    129, 22,  39,  253, 19,  98,  108, 110, 79,  113, 224, 232, 178, 185, 112, 104, 218, 246, 97,  228, 251, 34,
    242, 193, 238, 210, 144, 12,  191, 179, 162, 241, 81,  51,  145, 235, 249, 14,  239, 107, 49,  192, 214, 31,
    181, 199, 106, 157, 184, 84,  204, 176, 115, 121, 50,  45,  127, 4,   150, 254, 138, 236, 205, 93,  222, 114,
    67,  29,  24,  72,  243, 141, 128, 195, 78,  66,  215, 61,  156, 180,
};

namespace {

/// Where a coordinate lies in the lattice, which repeats after 256 cells.
struct Coordinate {
    explicit Coordinate(double value) {
        const double whole = std::floor(value);
        cell = std::abs(whole) < 1e18 ? static_cast<int64_t>(whole) & 255 : 0;
        inside = value - whole;
        weight = inside * inside * inside * (inside * (6 * inside - 15) + 10);
    }
    double blend(double from, double to) const { return from + weight * (to - from); }

    int cell;
    double inside;
    double weight;
};

}  // namespace

static double gradient(int hash, double x, double y, double z) {
    const int edge = hash & 15;
    const double first = edge < 8 ? x : y;
    const double second = edge < 4 ? y : edge == 12 || edge == 14 ? x : z;
    return (hash & 1 ? -first : first) + (hash & 2 ? -second : second);
}

static double octave(const Coordinate& x, const Coordinate& y, const Coordinate& z) {
    const auto mix = [](int index) { return PSNoise3D::permutation[index & 255]; };
    const auto corner = [&](int i, int j, int k) {
        const int hash = mix(mix(mix(x.cell + i) + y.cell + j) + z.cell + k);
        return gradient(hash, x.inside - i, y.inside - j, z.inside - k);
    };
    const auto edge = [&](int j, int k) { return x.blend(corner(0, j, k), corner(1, j, k)); };
    const auto face = [&](int k) { return y.blend(edge(0, k), edge(1, k)); };
    return std::abs(z.blend(face(0), face(1)));
}

double PSNoise3D::noise(double x, double y, double z) const {
    double sum = 0, scale = frequency, strength = amplitude;
    for (int i = std::min<int>(octaves, mostOctaves); i > 0; --i) {
        sum += octave(Coordinate(x * scale), Coordinate(y * scale), Coordinate(z * scale)) * strength;
        scale *= 2;
        strength *= persistence;
    }
    return sum;
}

}  // namespace engine
