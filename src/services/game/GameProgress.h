#pragma once

#include <map>
#include <string>
#include <string_view>

namespace engine {

/// The best that each player on this machine has reached.
struct GameProgress {
    struct OfPlayer {
        std::map<std::string, int> scores;
        std::map<std::string, double> achievements;
    };
    std::map<std::string, OfPlayer> players;

    /// Empty for a damaged text.
    static GameProgress fromJson(std::string_view json);
    std::string toJson() const;
};

}  // namespace engine
