#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

#include "audio/banks/bankTypes.h"

namespace engine::wwise {

/// What the text of a bank says; docs/sound-banks.md describes it.
struct SoundBank {
    /// A file that the bank plays. One that is played both placed and not is listed twice.
    struct Sound {
        std::string file;
        bool asMono;
        int line;  // The first that names it.
    };

    /// A factor that follows a parameter: linear between two points, flat beyond them.
    struct Curve {
        Id parameter;
        float x0, y0, x1, y1;

        float at(float x) const {
            if (x0 == x1) return x < x0 ? y0 : y1;
            return y0 + (y1 - y0) * std::clamp((x - x0) / (x1 - x0), 0.0f, 1.0f);
        }
    };

    struct Condition {
        Id group;
        Id value;
    };

    struct Play {
        size_t sound = 0;  // Its place in `sounds`.
        bool loop = false;
        float gain = 1;
        float range = 0;  // 0 for a sound that isn't placed.
        std::vector<Condition> switches;
        std::vector<Condition> states;
        std::vector<Curve> volumes;
        std::vector<Curve> pitches;
    };

    struct Event {
        std::vector<Id> stops;
        std::vector<Play> plays;
    };

    std::string fileName;
    std::vector<Sound> sounds;
    std::unordered_map<Id, float> parameterDefaults;
    std::unordered_map<Id, float> busSeconds;
    std::unordered_map<Id, Event> events;
};

}  // namespace engine::wwise
