#pragma once

#include <optional>
#include <string>
#include <vector>

namespace engine {

struct GamePlayer {
    std::string id;
    std::string alias;
    bool isFriend = false;
};

struct AchievementDescription {
    std::string id;
    std::string title;
    std::string unachieved;
    std::string achieved;
    int points = 0;
    bool hidden = false;
    bool replayable = false;
};

struct EarnedAchievement {
    std::string id;
    double percent = 0;
};

struct ScoreQuery {
    /// Empty for the game's first leaderboard.
    std::string category;
    bool friendsOnly = false;
    enum class Time { TODAY, WEEK, ALL } time = Time::ALL;
    int firstRank = 1;
    int count = 1;
};

struct RankedScore {
    std::string player;
    std::string category;
    int rank = 0;
    int value = 0;
    /// As "2024-12-31"; empty when it isn't known.
    std::string date;
};

struct Ranking {
    std::vector<RankedScore> scores;
    /// The local player's, in the range or not.
    std::optional<RankedScore> own;
};

/// A value, or else why there is none.
template <typename T>
struct ServiceAnswer {
    std::optional<T> value;
    std::string error = {};
};

/// Whoever knows the players, their scores and their achievements. One worker makes all requests, one after another,
/// and each may take its time.
class GameService {
public:
    using Achievements = std::vector<EarnedAchievement>;

    virtual ~GameService() = default;

    /// Neither a player nor an error: the player would have to be asked, and mayn't be.
    virtual ServiceAnswer<GamePlayer> signIn(bool mayAsk) = 0;
    /// Gives the player's best score there.
    virtual ServiceAnswer<int> reportScore(const std::string& category, int score) = 0;
    virtual ServiceAnswer<Ranking> loadScores(const ScoreQuery& query) = 0;

    // These give all that the player has earned by then.
    virtual ServiceAnswer<Achievements> loadAchievements() = 0;
    virtual ServiceAnswer<Achievements> reportAchievement(const EarnedAchievement& achievement, bool showBanner) = 0;
    virtual ServiceAnswer<Achievements> resetAchievements() = 0;

    virtual ServiceAnswer<std::vector<AchievementDescription>> loadAchievementDescriptions() = 0;
    virtual ServiceAnswer<std::vector<std::string>> loadFriends() = 0;
    virtual ServiceAnswer<std::vector<GamePlayer>> loadPlayers(const std::vector<std::string>& ids) = 0;
    /// The resource name or full path of a picture.
    virtual ServiceAnswer<std::string> loadPhoto(const std::string& playerId) = 0;

    /// Any thread: the process waits for the remaining requests in order to end.
    virtual void hurry() = 0;
};

}  // namespace engine
