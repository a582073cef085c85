#include "sprites/palettes/TColorTransform.h"

#include <algorithm>

namespace engine {

static Mat4 matrixOfChannel(const TColorEntries& entries, int channel) {
    Mat4 matrix = Mat4::IDENTITY;
    for (int region = 0; region < 3; ++region) std::copy_n(&entries[region][channel * 3], 3, &matrix.m[region * 4]);
    return matrix;
}

static Vec4 fourthTriple(const TColorEntry& entry) {
    return {entry[9], entry[10], entry[11], 0};
}

TColorTransform::TColorTransform(const TColorEntries& entries)
    : matrixR(matrixOfChannel(entries, 0)),
      matrixG(matrixOfChannel(entries, 1)),
      matrixB(matrixOfChannel(entries, 2)),
      red(fourthTriple(entries[0])),
      green(fourthTriple(entries[1])),
      blue(fourthTriple(entries[2])) {}

}  // namespace engine
