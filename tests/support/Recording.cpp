#include "support/Recording.h"

#include <algorithm>
#include <complex>
#include <numbers>

double Recording::amplitude(int channel, double hertz) const {
    const size_t frames = samples.size() / 2;
    std::complex<double> sum;
    for (size_t i = 0; i < frames; ++i) {
        const double window = 1 - std::cos(2 * std::numbers::pi * i / frames);
        sum += std::polar(window, 2 * std::numbers::pi * hertz * i / rate) * double{samples[2 * i + channel]};
    }
    return frames ? 2 * std::abs(sum) / frames : 0;
}

double Recording::peak() const {
    float peak = 0;
    for (const float sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}
