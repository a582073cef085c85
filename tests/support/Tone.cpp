#include "support/Tone.h"

#include <cmath>
#include <numbers>
#include <stdexcept>
#include <vector>

#include "support/files.h"
#include "support/tempFolder.h"

std::string Tone::file() const {
    const std::string path = tempFolder() + "tone";
    SF_INFO info{};
    info.samplerate = rate;
    info.channels = channels;
    info.format = format;
    SNDFILE* sound = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!sound) throw std::runtime_error(sf_strerror(nullptr));

    const long frames = std::lround(seconds * rate);
    std::vector<double> samples;
    for (long i = 0; i < frames; ++i) {
        const double frequency = laterHertz > 0 && i >= frames / 2 ? laterHertz : hertz;
        samples.insert(samples.end(), channels, amplitude * std::sin(2 * std::numbers::pi * frequency * i / rate));
    }
    sf_writef_double(sound, samples.data(), frames);
    sf_close(sound);
    return readFile(path);
}
