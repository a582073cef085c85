#pragma once

#include <map>
#include <memory>
#include <stop_token>
#include <string_view>

#include "services/game/GameProgress.h"
#include "services/game/GameService.h"

namespace engine {

class JsonValue;

/// A game service without a server: the game describes it in a file, and what players reach is kept on this machine.
class LocalGameService : public GameService {
public:
    /// Null unless the description is a JSON object.
    static std::unique_ptr<LocalGameService> create(std::string_view description, const std::string& progressPath);
    LocalGameService(const JsonValue& description, std::string progressPath);

    ServiceAnswer<GamePlayer> signIn(bool mayAsk) override;
    ServiceAnswer<int> reportScore(const std::string& category, int score) override;
    /// Scores are kept without their day, so every time has them all.
    ServiceAnswer<Ranking> loadScores(const ScoreQuery& query) override;
    ServiceAnswer<Achievements> loadAchievements() override;
    ServiceAnswer<Achievements> reportAchievement(const EarnedAchievement& achievement, bool showBanner) override;
    ServiceAnswer<Achievements> resetAchievements() override;
    ServiceAnswer<std::vector<AchievementDescription>> loadAchievementDescriptions() override;
    ServiceAnswer<std::vector<std::string>> loadFriends() override;
    ServiceAnswer<std::vector<GamePlayer>> loadPlayers(const std::vector<std::string>& ids) override;
    ServiceAnswer<std::string> loadPhoto(const std::string& playerId) override;
    void hurry() override { _hurry.request_stop(); }

private:
    struct Profile {
        std::string alias;
        std::string photo;
    };

    /// Takes the time of a request, and tells whether it may be made.
    bool admit() const;
    bool isFriend(const std::string& id) const;
    /// Read for each request: another copy of the game may have written meanwhile.
    GameProgress readProgress() const;
    bool save(const GameProgress& progress) const;
    Achievements earnedIn(GameProgress& progress) const;

    const std::string _progressPath;
    const std::string _player;
    const std::string _signInRule;
    const double _delay;  // Seconds.
    const std::vector<std::string> _friends;
    const std::vector<std::string> _leaderboards;
    std::map<std::string, Profile> _profiles;
    std::vector<AchievementDescription> _achievements;

    bool _signedIn = false;
    std::stop_source _hurry;
};

}  // namespace engine
