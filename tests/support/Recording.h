#pragma once

#include <vector>

/// A stretch of what was played, in stereo at 44100 Hz.
struct Recording {
    static constexpr int rate = 44100;
    /// What is left on each side of a mono sound in the middle.
    static constexpr double middle = 0.596;

    std::vector<float> samples;  // Left and right in turn.

    /// The amplitude of the tone of this frequency; 1 is full scale. Tones 50 Hz apart don't disturb each other.
    double left(double hertz) const { return amplitude(0, hertz); }
    double right(double hertz) const { return amplitude(1, hertz); }
    /// That of a mono tone in the middle, as it was in its file.
    double level(double hertz) const { return (left(hertz) + right(hertz)) / 2 / middle; }
    double peak() const;
    bool isSilent() const { return peak() < 0.001; }

private:
    double amplitude(int channel, double hertz) const;
};
