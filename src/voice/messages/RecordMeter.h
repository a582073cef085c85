#pragma once

#include <deque>
#include <mutex>
#include <string_view>

namespace engine {

struct RecordFormat {
    int sampleRate = 8000;
    int channels = 1;
    int bits = 16;
};

/// How long and how loud a recording is. The recorder's thread feeds it while the main thread reads.
class RecordMeter {
public:
    void add(std::string_view pcm, const RecordFormat& format = {});
    void clear();

    int milliseconds() const;
    /// From 0 to 100, for a bar on the screen: it falls back slowly from a loud moment.
    int volume() const;
    /// The highest level so far, from 0 to 1.
    float peak() const;

private:
    mutable std::mutex _mutex;
    int _milliseconds = 0;
    float _peak = 0;
    std::deque<float> _history;  // Oldest first.
};

}  // namespace engine
