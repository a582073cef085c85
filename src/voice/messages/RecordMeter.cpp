#include "voice/messages/RecordMeter.h"

#include <algorithm>
#include <cmath>

#include "base/ByteReader.h"

namespace engine {

static constexpr size_t historyLength = 25;

/// The share of their bits that the samples use, on average.
static float levelOf16Bits(std::string_view pcm) {
    double sum = 0;
    for (ByteReader reader(pcm); reader.left() >= 2;) {
        const int sample = reader.read<int16_t>();
        sum += std::log2(sample < 0 ? -sample : sample + 1);
    }
    return static_cast<float>(sum * 2 / static_cast<double>(pcm.size()) / 16);
}

static float levelOf8Bits(std::string_view pcm) {
    double sum = 0;
    for (const char sample : pcm) sum += (sample & 0x7F) + 1;
    return static_cast<float>(sum / static_cast<double>(pcm.size()) / 128);
}

/// Gives most of the scale to the levels that speech has.
static float spread(float level) {
    if (level < 0.4f) return level * 0.5f;
    if (level < 0.8f) return (level - 0.4f) * 1.75f + 0.2f;
    return (level - 0.8f) * 0.5f + 0.9f;
}

void RecordMeter::add(std::string_view pcm, const RecordFormat& format) {
    const int bitsPerSecond = format.sampleRate * format.channels * format.bits;
    if (pcm.empty() || bitsPerSecond <= 0) return;
    const std::lock_guard lock(_mutex);
    _milliseconds += static_cast<int>(pcm.size() * 8000 / bitsPerSecond);
    if (format.bits != 16 && format.bits != 8) return;

    const float level = format.bits == 16 ? levelOf16Bits(pcm) : levelOf8Bits(pcm);
    _peak = std::max(_peak, level);
    if (_history.size() == historyLength) _history.pop_front();
    _history.push_back(spread(level));
}

void RecordMeter::clear() {
    const std::lock_guard lock(_mutex);
    _milliseconds = 0;
    _peak = 0;
    _history.clear();
}

int RecordMeter::milliseconds() const {
    const std::lock_guard lock(_mutex);
    return _milliseconds;
}

int RecordMeter::volume() const {
    const std::lock_guard lock(_mutex);
    if (_history.empty()) return 0;
    const size_t count = _history.size();
    const float newest = _history.back();
    if (count == 1 || _history[count - 2] <= 0) return static_cast<int>(newest * 100);

    // The longer ago the loudest moment, the less it counts.
    const auto loudest = std::max_element(_history.rbegin(), _history.rend());
    const float weight = static_cast<float>(loudest - _history.rbegin() + 1) / static_cast<float>(count);
    return static_cast<int>((weight * newest + (1 - weight) * *loudest) * 100);
}

float RecordMeter::peak() const {
    const std::lock_guard lock(_mutex);
    return _peak;
}

}  // namespace engine
